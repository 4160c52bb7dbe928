#pragma once
#include "client/scene/res_actor.h"

namespace engine {
class TrailRenderer;
}

namespace client {

namespace TelmToolkit {
class TelmGFXPlayer;
}

// The model of an effect. It loads a template, gets its copy from the effect manager in
// a later frame, and plays while it is enabled.
class EffectActor : public ResActor {
 public:
  void OnLoaded(Ref<engine::Entity> loaded) override;
  void OnInstance(const Ref<engine::SceneObject>& inst) override;
  void Enable() override;
  void Disable() override;
  void ResetLook() override;  // also resets the effect's speed

  void PlayPS(bool isPlay);
  float GetMaxDuration() const;  // the present duration of the effect's player

  Weak<TelmToolkit::TelmGFXPlayer> gfxPlayer;
  float maxDuration = 0;  // seconds, as the template says; -1 for an endless effect
  Weak<engine::Transform> rootTrans;
  bool waitsForStart = false;  // whether the model waits in the effect manager's queue
  BOOST_DESCRIBE_CLASS(EffectActor, (ResActor), (gfxPlayer, maxDuration, rootTrans, waitsForStart),
                       (), ())

 private:
  void SyncStartState();

  std::vector<Weak<engine::TrailRenderer>> trails_;
};

}  // namespace client
