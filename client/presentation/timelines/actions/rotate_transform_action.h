#pragma once
#include "client/presentation/timelines/actions/role_node_action.h"
#include "engine/motion/tween.h"

namespace client {

// Turns a node in game time, whatever becomes of the timeline: from the degrees of
// `vec3Param1` by those of `vec3Param2`. `bindBone` hides the node at the end.
class RotateTransformAction : public RoleNodeAction {
 public:
  using RoleNodeAction::RoleNodeAction;

  void PlayActionImmediate(bool bCross) override;
  void ExitAction() override;
  BOOST_DESCRIBE_CLASS(RotateTransformAction, (RoleNodeAction), (), (), ())

 private:
  Ref<engine::Tween> rotateTween_;
};

}  // namespace client
