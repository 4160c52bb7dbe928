/*
 * Reads, sets and tweens a scale without the factor by which a text shrinks itself; places without
 * a text use their local scale directly.
 */
#include "client/ui/widgets/own_scale.h"

#include "client/ui/widgets/utext.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

Ref<Vorn::UI::UText> TextOf(const Transform& place) {
  return place.object()->get<Vorn::UI::UText>();
}

}  // namespace

Vec3 OwnScale(const Transform& place) {
  Ref<Vorn::UI::UText> text = TextOf(place);
  // A local scale of 0.4 at a fit of 0.5 gives 0.8; a fit of 0 must not become a divisor.
  return text && text->FitScale() > 0 ? place.localScale() / text->FitScale() : place.localScale();
}

void SetOwnScale(Transform& place, const Vec3& scale) {
  Ref<Vorn::UI::UText> text = TextOf(place);
  text ? text->SetOwnScale(scale) : place.setLocalScale(scale);
}

engine::Ref<engine::Tween> OwnScaleTo(const engine::Ref<Transform>& place, const Vec3& scale,
                                      float seconds) {
  // Held weakly, so the tween's two functions don't keep the place alive.
  engine::Weak<Transform> scaled = place;
  return engine::tweenTo<Vec3>([scaled] { return OwnScale(*scaled.lock()); },
                               [scaled](const Vec3& now) { SetOwnScale(*scaled.lock(), now); },
                               scale, seconds)
      ->owner(place);
}

}  // namespace client
