#pragma once
#include "client/presentation/timelines/actions/role_node_action.h"

namespace client {

// Shows a node or hides it. While the action lasts the node shows unless `bindBone` is
// set; afterwards it shows if `bSaveChange` is set.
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
