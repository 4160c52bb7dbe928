#include "engine/ui/places.h"

#include <cmath>

namespace engine {

Vec3 pointIn(const Transform& view, const Transform& place, const Vec3& point) {
  if (&place == &view) return point;
  const Vec3 above =
      place.localPosition() + place.localRotation() * scaled(point, place.localScale());
  Ref<Transform> parent = place.parent();
  return parent ? pointIn(view, *parent, above) : view.toLocal(above);
}

Rect boundsIn(const Transform& view, const Transform& place) {
  Rect own = place.rect();
  Vec2 low{HUGE_VALF, HUGE_VALF}, high{-HUGE_VALF, -HUGE_VALF};
  for (float x : {own.x, own.right()}) {
    for (float y : {own.y, own.top()}) {
      Vec3 at = pointIn(view, place, {x, y, 0});
      low = {std::min(low.x, at.x), std::min(low.y, at.y)};
      high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
