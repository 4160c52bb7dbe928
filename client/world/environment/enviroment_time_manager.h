#pragma once
#include <map>

#include "client/core/collections/listeners.h"
#include "client/core/module_manager.h"
#include "client/world/environment/et_param.h"

namespace engine {
class Light;
}

namespace client {

// Shows the time of day, which the rules choose: the light of the scene's sun and sky, the shaders
// of the night and the lights in the castles. From one phase to the next the light changes slowly,
// and no ground is baked meanwhile.
class EnviromentTimeManager : public ModuleManager<EnviromentTimeManager> {
 public:
  class IEnvLightChanged {
   public:
    virtual ~IEnvLightChanged() = default;
    virtual void OnEnvLightChanged() = 0;
  };

  // Takes the light of all phases. One that was asked for earlier shows now.
  void Init(const Ref<ETParam>& param);
  void Begin();  // begins in another world, with the phases that an earlier scene has told
  void Tick(float deltaTime) override;
  // Ends the light with its world. The next one begins with the present phase; other places have
  // their own light.
  void Destroy() override;

  // Phases are numbers of TimeEnum. One without a light of its own is refused with an error line.
  void UpdateEnviroment(int nextTime);  // changes slowly; while paused it is only remembered
  void SetEnviroment(int time);         // shows the phase's whole light with the next frame
  void SetStaticEnviroment(int time);  // shows a phase's light at once, but the present phase stays
  void Reset(int time);
  void Pause() override;
  void Pause(int time);  // after the pause shows this phase, unless it has begun before
  void Resume() override;
  void Resume(int time);
  int GetCurTime() const;  // the present phase; during a change the one that it began with

  // Shows the light with another sun, too: listeners hear it, and the land is baked anew.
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
  bool isDelaySetOnce_ = false;  // the next frame shows the present phase's light
  std::map<TimeEnum, TimeFactor> factors_;
  std::optional<TimeFactor> shown_;
  // Each sun that was changed, and its light before.
  std::vector<std::pair<Weak<engine::Light>, TimeFactor>> own_;
  bool isStatic_ = false;  // the light that shows isn't that of the present phase
  Listeners<IEnvLightChanged> listeners_;
  std::optional<TimeFactor> began_;  // the light as the change began
};

}  // namespace client
