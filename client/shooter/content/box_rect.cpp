#include "client/shooter/content/box_rect.h"

#include <cmath>

namespace client::Vorn::ShootingGame {

using engine::Vec2;

BoxRect::BoxRect(Vec2 centerPos, float width, float height, float angle)
    : centerPos(centerPos),
      width(width),
      height(height),
      extents(width / 2, height / 2),
      angle(angle) {
  float turn = angle * engine::degreesToRadians;
  axisX = normalized(Vec2(std::cos(turn), -std::sin(turn)) * extents.x);
  axisY = normalized(Vec2(std::sin(turn), std::cos(turn)) * extents.y);
}

float BoxRect::getProjectionRadius(Vec2 axis) const {
  return extents.x * std::abs(dot(axis, axisX)) + extents.y * std::abs(dot(axis, axisY));
}

bool BoxRect::Intersects(const BoxRect& other) const {
  Vec2 apart = centerPos - other.centerPos;
  for (Vec2 axis : {axisX, axisY, other.axisX, other.axisY}) {
    if (getProjectionRadius(axis) + other.getProjectionRadius(axis) <= std::abs(dot(apart, axis)))
      return false;
  }
  return true;
}

}  // namespace client::Vorn::ShootingGame
