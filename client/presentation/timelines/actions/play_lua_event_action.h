#pragma once
#include "client/presentation/timelines/actions/role_base_skill_action.h"

namespace client {

// Tells the rules that the timeline has come to this point. They get the model's name,
// and that of the event, which stands in `boneName`.
class PlayLuaEventAction : public RoleBaseSkillAction {
 public:
  using RoleBaseSkillAction::RoleBaseSkillAction;

  void PreLoadRes() override;
  void PlayActionImmediate(bool bCross) override;
  BOOST_DESCRIBE_CLASS(PlayLuaEventAction, (RoleBaseSkillAction), (), (), ())
};

}  // namespace client
