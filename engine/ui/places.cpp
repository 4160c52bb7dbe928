/*
 * Carries points from one transform's space into another's by climbing from the inner one through
 * its parents. If the climb meets the target, no inverse is needed; if it ends at the root, the
 * points are in world space and toLocal() does the rest.
 */
#include "engine/ui/places.h"

#include <array>
#include <cmath>
#include <span>

namespace engine {
namespace {

// Converts points from the space of one transform to that of another.
void carryInto(const Transform& view, const Transform& place, std::span<Vec3> points) {
  for (const Transform* at = &place; at != &view;) {
    const Vec3 position = at->localPosition(), scale = at->localScale();
    const Quat turn = at->localRotation();
    // Scale comes first, then the turn, then the move, which leads into the parent's space.
    for (Vec3& point : points) point = position + turn * scaled(point, scale);
    Ref<Transform> parent = at->parent();
    if (!parent) {
      for (Vec3& point : points) point = view.toLocal(point);
      return;
    }
    at = parent.get();
  }
}

}  // namespace

Vec3 pointIn(const Transform& view, const Transform& place, const Vec3& point) {
  std::array points{point};
  carryInto(view, place, points);
  return points[0];
}

Rect boundsIn(const Transform& view, const Transform& place) {
  const Rect own = place.rect();
  // All four corners are needed, since a turned rectangle can have its extremes at any of them: a
  // square of 100 turned by 45 degrees is about 141 wide.
  std::array<Vec3, 4> corners{
      {{own.x, own.y}, {own.x, own.top()}, {own.right(), own.y}, {own.right(), own.top()}}};
  carryInto(view, place, corners);
  Vec2 low{HUGE_VALF, HUGE_VALF}, high{-HUGE_VALF, -HUGE_VALF};
  for (const Vec3& at : corners) {
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
