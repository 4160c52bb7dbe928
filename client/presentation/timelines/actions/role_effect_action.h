#pragma once
#include "client/presentation/timelines/actions/role_base_skill_action.h"

namespace engine {
class Emitter;
}

namespace client {

namespace TelmToolkit {
class TelmGFXPlayer;
}
class ParticleAudioSource;

// Shows an effect on the model, or on one of its nodes. The next play shows the same
// copy again. With `bSaveChange` the effect plays on afterwards.
class RoleEffectAction : public RoleBaseSkillAction {
 public:
  using RoleBaseSkillAction::RoleBaseSkillAction;

  void OnResPrepare(const Ref<engine::Entity>& asset) override;
  void DestoryRes() override;
  void PlayActionImmediate(bool bCross) override;
  void StopPlayAction() override;
  void SetRunSpeed(float speed) override;
  // The place where an effect hangs: a node of the model, or an object of the scene
  // that is named after it.
  Ref<engine::Transform> FindHHBone(const std::string& name) const;
  BOOST_DESCRIBE_CLASS(RoleEffectAction, (RoleBaseSkillAction), (), (), ())

 private:
  Weak<engine::SceneObject> particleObj_;  // the copy of the effect, and what plays in it
  Weak<TelmToolkit::TelmGFXPlayer> gfxPlayer_;
  std::vector<Weak<engine::Emitter>> particleSystem_;  // particles, if there is no TelmGFXPlayer
  std::vector<Weak<engine::ClipPlayer>> animations_;
  std::vector<Weak<ParticleAudioSource>> audioSources_;
};

}  // namespace client
