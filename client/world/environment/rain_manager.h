#pragma once
#include <vector>

#include "client/assets/held_asset.h"
#include "client/core/manager_base.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"

namespace engine {
class Template;
}

namespace client {

class Task;

// Shows the rain: drops before the camera and, near the ground, over the land; shaders that make it
// wet; and a picture that slowly takes on other colours. Contrast and saturation stand in x and y.
class RainManager : public ManagerBase<RainManager> {
 public:
  class RainState;

  void Init();
  void Destroy() override;
  void Tick(float deltaTime) override;  // moves the rain on; called only while it rains

  void Run();
  void StopfadeOut(bool fadeOut);  // ends the rain slowly, or at once
  void Pause();                    // the weather looks fine meanwhile
  void Resume();                   // full rain at once, also when a fade was under way
  void Stop();
  void Dispose() override;

  engine::Color RainyColor{0.7568628f, 0.7921569f, 1.0044445f, 1};
  engine::Color FineColor = engine::Color::white;
  engine::Vec2 RainyCoRntrastAndSaturation{-16, 45}, FineContrastAndSaturation{20, 5};
  BOOST_DESCRIBE_CLASS(RainManager, (ManagerBase<RainManager>),
                       (RainyColor, FineColor, RainyCoRntrastAndSaturation,
                        FineContrastAndSaturation),
                       (), ())

 private:
  void __Start();
  void OnScreenModel(const Ref<engine::Template>& model);
  void ReadLook(const std::vector<float>& params);
  void ShowLook(float rain);
  void SetColorLutStatic(bool flag);
  void ShowScreenEffect(bool show);
  void LeaveState();
  engine::Routine PlayRainy(bool reverse, float time);
  void Fade(bool reverse);
  void StopFade();
  void CaculateNearPlaneDimensions(const Ref<engine::Camera>& cam);
  Ref<RainState> CheckRainState();

  bool isInit_ = false;
  Ref<RainState> nearState_, farState_;  // what falls near the ground, and what far above it
  Ref<RainState> lastRainState_;
  Weak<engine::SceneObject> rainScreenEffect_;
  HeldAsset screenModel_;
  bool showsScreen_ = false;  // whether drops show before the camera
  Delegate<std::vector<float>()> getWeatherParams_;
  float timeOFineToRainy_ = 0;  // seconds from fine weather to full rain
  Ref<Task> rainyTask_;         // the latest fade
  bool pausePlayRainy_ = false;
  float look_ = 0;  // look of the picture: 0 is fine, 1 is full rain
};

// What falls at one range of camera heights.
class RainManager::RainState : public Object {
 public:
  virtual void Enter(const Ref<RainManager>& rain);
  virtual void Exit(const Ref<RainManager>& rain);
  virtual void Tick(const Ref<RainManager>& rain, float deltaTime);
  virtual void OnDistroy();
  BOOST_DESCRIBE_CLASS(RainState, (Object), (), (), ())
};

}  // namespace client
