/*
 * Supplies the functions with which the TweenValue kinds read and write a transform, and the two
 * kinds of tween that don't step a value through them. The position helpers differ only in the
 * last argument of MoveUI, which is true for a place within the parent.
 */
#include "client/ui/panels/tweens/transform_tweens.h"

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/own_scale.h"
#include "engine/base/record.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace detail {

void Move(Transform& place, const Vec3& position) {
  EngineObjectExtensions::MoveUI(Ref(&place), position, true);
}
void MoveInWorld(Transform& place, const Vec3& position) {
  EngineObjectExtensions::MoveUI(Ref(&place), position, false);
}

// One axis stands for all three: a scale of (1, 2, 3) reads as 1, and the first SetScale makes it
// even.
float Scale(const Transform& place) { return OwnScale(place).x; }
void SetScale(Transform& place, float scale) { SetOwnScale(place, {scale, scale, scale}); }

}  // namespace detail

// Stepping the angles one by one would go from 350 to 10 degrees the long way round, through 180.
Ref<engine::Tween> TweenRotation::TweenTo(Vec3 aim) const {
  LUA_METHOD(TweenTo, aim);
  return engine::turnLocalTo(TargetTrans(), aim, duration);
}

Ref<engine::Tween> TweenPunchScale::TweenTo(float aim) const {
  LUA_METHOD(TweenTo, aim);
  // Here `aim` is the strength of the blow, not the scale at the end.
  return engine::punchScale(TargetTrans(), duration, {.strength = {aim, aim, aim}});
}

REGISTER_TYPE(TweenLocalPosition);
REGISTER_TYPE(TweenPosition);
REGISTER_TYPE(TweenRotation);
REGISTER_TYPE(TweenScale);
REGISTER_TYPE(TweenScaleX);
REGISTER_TYPE(TweenScaleY);
REGISTER_TYPE(TweenPunchScale);
REGISTER_TYPE(TweenSize);
REGISTER_TYPE(TweenAnchPosition);
REGISTER_TYPE(TweenAnchPositionX);
REGISTER_TYPE(TweenAnchPositionY);

LUA_EXPOSE(TweenLocalPosition);
LUA_EXPOSE(TweenPosition);
LUA_EXPOSE(TweenScale);
LUA_EXPOSE(TweenScaleX);
LUA_EXPOSE(TweenScaleY);
LUA_EXPOSE(TweenSize);
LUA_EXPOSE(TweenAnchPosition);
LUA_EXPOSE(TweenAnchPositionX);
LUA_EXPOSE(TweenAnchPositionY);

}  // namespace client
