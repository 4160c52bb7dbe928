/*
 * Moves a target between two local positions by giving UTween a tween and an instant state for
 * either direction. UTween sets the starting state before it asks for the tween, so each tween
 * names only its goal.
 */
#include "client/ui/panels/tweens/tween_local_position.h"

#include "engine/base/record.h"

namespace client {

using engine::Tween;

Ref<Tween> TweenLocalPosition::InitializedTweener() {
  LUA_METHOD(InitializedTweener);
  return engine::moveLocalTo(TargetTrans(), to, duration);
}

Ref<Tween> TweenLocalPosition::InitializedBackTweener() {
  LUA_METHOD(InitializedBackTweener);
  return engine::moveLocalTo(TargetTrans(), from, duration);
}

void TweenLocalPosition::setFromState() {
  LUA_METHOD(setFromState);
  TargetTrans()->setLocalPosition(from);
}

void TweenLocalPosition::SetToState() {
  LUA_METHOD(SetToState);
  TargetTrans()->setLocalPosition(to);
}

REGISTER_TYPE(TweenLocalPosition);

}  // namespace client
