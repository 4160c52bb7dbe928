#pragma once
#include <map>

#include "client/core/collections/listeners.h"
#include "client/core/module_manager.h"
#include "client/world/environment/et_param.h"

namespace engine {
class Light;
}

namespace client {

// Shows the time of day, which the rules choose: the light of the scene's sun and sky, the shaders of the
// night and the lights in the castles. From one phase to the next the light changes slowly, and no ground
// is baked meanwhile.
class EnviromentTimeManager : public ModuleManager<EnviromentTimeManager> {
 public:
  class IEnvLightChanged {
   public:
    virtual ~IEnvLightChanged() = default;
    virtual void OnEnvLightChanged() = 0;
  };

  // A phase that was asked for earlier shows now.
  void Init(const Ref<ETParam>& param);
  void Begin();  // with another world, whose scene has told the phases before
  void Tick(float deltaTime) override;
  // The next world begins with the phase. Other places have their own light.
  void Destroy() override;

  // Phases are numbers of TimeEnum. One without a light of its own is refused with an error line.
  void UpdateEnviroment(int nextTime);  // slowly; while paused it is only remembered
  void SetEnviroment(int time);         // in the next frame
  void SetStaticEnviroment(int time);   // only the look, at once; the phase stays
  void Reset(int time);
  void Pause() override;
  void Pause(int time);  // and shows that phase after the pause, unless there is one already
  void Resume() override;
  void Resume(int time);
  int GetCurTime() const;  // during a change the phase that it began with

  // Another light shows, or another sun: listeners hear it, and the land is baked anew.
  void ChangeShowLight();
  void RegisterAction(const Ref<IEnvLightChanged>& action);
  void UnregisterAction(const Ref<IEnvLightChanged>& action);
  BOOST_DESCRIBE_CLASS(EnviromentTimeManager, (ModuleManager<EnviromentTimeManager>), (), (), ())

 private:
  const TimeFactor* FindFactor(int time) const;
  void SetEnvironmentOnce(int time);
  void SetEnviroment(const TimeFactor& factor);
  void LerpEnviroment(int src, int dst, float lerp);
  void StartChange(int next);
  void UpdateMultiLight(int time);
  void EnvChangeBagen();
  void EnvChangeEnd();

  int curTime_ = -1, nextTime_ = -1;
  float changeDelay_ = 1;
  float lastDeltaTime_ = 0;  // seconds since the change began
  bool isChanging_ = false;
  bool isInit_ = false, isPause_ = false;
  bool isDelaySetOnce_ = false;  // the next frame shows the phase's light
  std::map<TimeEnum, TimeFactor> factors_;
  std::optional<TimeFactor> shown_;
  std::vector<std::pair<Weak<engine::Light>, TimeFactor>> own_;  // each sun, and its light before
  bool isStatic_ = false;                                        // that isn't of the current time
  Listeners<IEnvLightChanged> listeners_;
  std::optional<TimeFactor> began_;  // the light as the change began
};

}  // namespace client
