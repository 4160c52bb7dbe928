#pragma once
#include "client/presentation/timelines/actions/role_base_skill_action.h"

namespace client {

// Base of actions that need nothing but one node of the model.
class RoleNodeAction : public RoleBaseSkillAction {
 public:
  RoleNodeAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                 float duration);

  void PreLoadRes() override;
  BOOST_DESCRIBE_CLASS(RoleNodeAction, (RoleBaseSkillAction), (), (), ())

 protected:
  void Show(bool visible);

  Weak<engine::Transform> node_;
};

}  // namespace client
