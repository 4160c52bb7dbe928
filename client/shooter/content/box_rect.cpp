/*
 * Finds whether two turned rectangles overlap by seeking an axis that separates them: the
 * constructor derives the side directions once, and Intersects compares projections on them.
 */
#include "client/shooter/content/box_rect.h"

#include <cmath>

#include "client/core/lua/maker.h"
#include "client/core/lua/value_members.h"

namespace client::Vorn::ShootingGame {

using engine::Vec2;

LUA_MAKER(1, BoxRect, Vec2, float, float, float);
LUA_VALUE(BoxRect);
LUA_VALUE_METHOD(1, BoxRect, getProjectionRadius, Vec2);

BoxRect::BoxRect(Vec2 centerPos, float width, float height, float angle)
    : centerPos(centerPos),
      width(width),
      height(height),
      extents(width / 2, height / 2),
      angle(angle) {
  float turn = angle * engine::degreesToRadians;
  // At 90 degrees axisX is (0, -1) and axisY is (1, 0).
  axisX = normalized(Vec2(std::cos(turn), -std::sin(turn)) * extents.x);
  axisY = normalized(Vec2(std::sin(turn), std::cos(turn)) * extents.y);
}

// Half the length of the rectangle's shadow on `axis`, which must have length one to give true
// distances.
float BoxRect::getProjectionRadius(Vec2 axis) const {
  return extents.x * std::abs(dot(axis, axisX)) + extents.y * std::abs(dot(axis, axisY));
}

bool BoxRect::Intersects(const BoxRect& one, const BoxRect& other) {
  LUA_EXTENSION(BoxRect, Intersects, one, other);
  Vec2 apart = one.centerPos - other.centerPos;
  // Rectangles that are apart are always separated along a side direction of one of them, so four
  // axes suffice.
  for (Vec2 axis : {one.axisX, one.axisY, other.axisX, other.axisY}) {
    float reach = one.getProjectionRadius(axis) + other.getProjectionRadius(axis);
    // Unturned squares of width 2 with centers 2 apart along x reach 1 + 1 = 2, so they only
    // touch.
    if (reach <= std::abs(dot(apart, axis))) return false;
  }
  return true;
}

}  // namespace client::Vorn::ShootingGame
