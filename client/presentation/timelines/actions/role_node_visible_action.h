#pragma once
#include "client/presentation/timelines/actions/role_node_action.h"

namespace client {

// Shows the node or hides it: the opposite of `bindBone` meanwhile, `bSaveChange` afterwards.
class RoleNodeVisibleAction : public RoleNodeAction {
 public:
  using RoleNodeAction::RoleNodeAction;

  void EnterAction() override;
  void PlayActionImmediate(bool bCross) override;
  void StopPlayAction() override;
  BOOST_DESCRIBE_CLASS(RoleNodeVisibleAction, (RoleNodeAction), (), (), ())

 private:
  bool defaultVisible_ = false;
};

}  // namespace client
