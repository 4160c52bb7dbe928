#pragma once
#include "client/presentation/timelines/actions/role_base_skill_action.h"

namespace client {

// Plays a clip on the model.
class RoleAnimationAction : public RoleBaseSkillAction {
 public:
  using RoleBaseSkillAction::RoleBaseSkillAction;

  void OnResPrepare(const Ref<engine::Entity>& asset) override;
  void DestoryRes() override;
  void PlayActionImmediate(bool bCross) override;
  void StopPlayAction() override;
  // Sets the clip's speed. From then on the record's own speed no longer counts.
  void SetRunSpeed(float speed) override;
  void SetAnimationSpeed(const std::string& name, float speed);
  BOOST_DESCRIBE_CLASS(RoleAnimationAction, (RoleBaseSkillAction), (), (), ())

 private:
  std::string clipName_;  // name of the clip; empty when the action plays none
  float clipSpeed_ = 1;
};

}  // namespace client
