#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

// A turned rectangle on the ground, such as the one that a tower stands on.
struct BoxRect {
  BoxRect() = default;
  // The angle is in degrees.
  BoxRect(engine::Vec2 centerPos, float width, float height, float angle);

  float getProjectionRadius(engine::Vec2 axis) const;
  // Whether both rectangles overlap; touching isn't enough.
  static bool Intersects(const BoxRect& one, const BoxRect& other);

  engine::Vec2 centerPos;
  float width = 0, height = 0;
  engine::Vec2 extents;  // half of the width and the height
  float angle = 0;
  engine::Vec2 axisX, axisY;
};
BOOST_DESCRIBE_STRUCT(BoxRect, (), (centerPos, width, height, extents, angle, axisX, axisY))

}  // namespace client::Vorn::ShootingGame
