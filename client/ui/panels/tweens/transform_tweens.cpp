#include "client/ui/panels/tweens/transform_tweens.h"

#include "engine/base/record.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

float detail::Scale(const Transform& place) { return place.localScale().x; }
void detail::SetScale(Transform& place, float scale) { place.setLocalScale({scale, scale, scale}); }

float detail::ScaleX(const Transform& place) { return place.localScale().x; }
void detail::SetScaleX(Transform& place, float scale) {
  Vec3 all = place.localScale();
  place.setLocalScale({scale, all.y, all.z});
}
float detail::ScaleY(const Transform& place) { return place.localScale().y; }
void detail::SetScaleY(Transform& place, float scale) {
  Vec3 all = place.localScale();
  place.setLocalScale({all.x, scale, all.z});
}

float detail::AnchoredX(const Transform& place) { return place.anchoredPosition().x; }
void detail::SetAnchoredX(Transform& place, float x) {
  place.setAnchoredPosition({x, place.anchoredPosition().y});
}
float detail::AnchoredY(const Transform& place) { return place.anchoredPosition().y; }
void detail::SetAnchoredY(Transform& place, float y) {
  place.setAnchoredPosition({place.anchoredPosition().x, y});
}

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

}  // namespace client
