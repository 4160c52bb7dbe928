#include "client/presentation/timelines/actions/rotate_transform_action.h"

#include <unordered_map>

namespace client {

using engine::Transform;

namespace {

// The present turn of a node, whichever action has begun it.
Weak<engine::Tween>& TurnOf(const Transform& node) {
  static auto& turns = *new std::unordered_map<int, Weak<engine::Tween>>;
  std::erase_if(turns, [](const auto& turn) { return !turn.second; });
  return turns[node.id()];
}

}  // namespace

void RotateTransformAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  Ref<Transform> node = node_;
  if (!node) return;
  engine::kill(TurnOf(*node).lock());  // ends the turn of the last round, or of another action
  Show(true);
  node->setLocalEulerAngles(actionData->vec3Param1);
  const float lasts = std::max(actionData->lastTime, 0.0f);
  rotateTween_ = engine::turnLocalBy(node, actionData->vec3Param2, lasts)
                     ->onComplete({this, [this] {
                                     if (actionData->bindBone) Show(false);
                                   }});
  TurnOf(*node) = rotateTween_;
  if (lasts == 0) engine::kill(rotateTween_, true);
}

void RotateTransformAction::ExitAction() {
  LUA_METHOD(ExitAction);
  RoleNodeAction::ExitAction();
  engine::kill(std::exchange(rotateTween_, none), true);
  if (actionData->bindBone) Show(false);
}

}  // namespace client
