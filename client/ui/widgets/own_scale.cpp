#include "client/ui/widgets/own_scale.h"

#include "client/ui/widgets/utext.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

float FitOf(const Transform& place) {
  auto text = place.object()->get<Vorn::UI::UText>();
  return text && text->FitScale() > 0 ? text->FitScale() : 1;
}

}  // namespace

Vec3 OwnScale(const Transform& place) { return place.localScale() / FitOf(place); }

void SetOwnScale(Transform& place, const Vec3& scale) { place.setLocalScale(scale * FitOf(place)); }

engine::Ref<engine::Tween> OwnScaleTo(const engine::Ref<Transform>& place, float scale,
                                      float seconds) {
  engine::Weak<Transform> scaled = place;
  return engine::tweenTo<Vec3>([scaled] { return OwnScale(*scaled.lock()); },
                               [scaled](const Vec3& now) { SetOwnScale(*scaled.lock(), now); },
                               {scale, scale, scale}, seconds)
      ->owner(place);
}

}  // namespace client
