#include "client/ui/panels/tweens/transform_tweens.h"

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/own_scale.h"
#include "engine/base/record.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace detail {

void Move(Transform& place, const Vec3& position) {
  EngineObjectExtensions::MoveUI(Ref(&place), position, true);
}
void MoveInWorld(Transform& place, const Vec3& position) {
  EngineObjectExtensions::MoveUI(Ref(&place), position, false);
}

float Scale(const Transform& place) { return OwnScale(place).x; }
void SetScale(Transform& place, float scale) { SetOwnScale(place, {scale, scale, scale}); }

float ScaleX(const Transform& place) { return OwnScale(place).x; }
void SetScaleX(Transform& place, float scale) {
  Vec3 all = OwnScale(place);
  SetOwnScale(place, {scale, all.y, all.z});
}
float ScaleY(const Transform& place) { return OwnScale(place).y; }
void SetScaleY(Transform& place, float scale) {
  Vec3 all = OwnScale(place);
  SetOwnScale(place, {all.x, scale, all.z});
}

float AnchoredX(const Transform& place) { return place.anchoredPosition().x; }
void SetAnchoredX(Transform& place, float x) {
  place.setAnchoredPosition({x, place.anchoredPosition().y});
}
float AnchoredY(const Transform& place) { return place.anchoredPosition().y; }
void SetAnchoredY(Transform& place, float y) {
  place.setAnchoredPosition({place.anchoredPosition().x, y});
}

}  // namespace detail

Ref<engine::Tween> TweenRotation::TweenTo(Vec3 aim) const {
  LUA_METHOD(TweenTo, aim);
  return engine::turnLocalTo(TargetTrans(), aim, duration);
}

Ref<engine::Tween> TweenPunchScale::TweenTo(float aim) const {
  LUA_METHOD(TweenTo, aim);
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
