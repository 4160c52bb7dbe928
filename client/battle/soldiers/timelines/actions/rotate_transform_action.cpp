/*
 * Shows a node, sets its angles to vec3Param1 and turns it by vec3Param2 over lastTime; with
 * bindBone it is hidden again at the end.
 */
#include "client/battle/soldiers/timelines/actions/rotate_transform_action.h"

namespace client {

using engine::Transform;

void RotateTransformAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  Ref<Transform> node = node_;
  if (!node) return;
  engine::kill(rotateTween_);  // of the last round
  Show(true);
  node->setLocalEulerAngles(actionData->vec3Param1);
  const float lasts = std::max(actionData->lastTime, 0.0f);
  rotateTween_ = engine::turnLocalBy(node, actionData->vec3Param2, lasts)
                     ->onComplete({this, &RotateTransformAction::OnTurned});
  // A turn without length is finished at once; negative lengths count as 0.
  if (lasts == 0) engine::kill(rotateTween_, true);
}

void RotateTransformAction::OnTurned() {
  LUA_METHOD(OnTurned);
  if (actionData->bindBone) Show(false);
}

void RotateTransformAction::ExitAction() {
  LUA_METHOD(ExitAction);
  RoleNodeAction::ExitAction();
  engine::kill(std::exchange(rotateTween_, none), true);
  // Also hides the node when no turn was left to finish.
  if (actionData->bindBone) Show(false);
}

}  // namespace client
