#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

BOOST_DEFINE_ENUM_CLASS(EShape, Circular, Box, Sector)

// An area on the ground that hits what touches it. The place and the direction are given beside it:
// the place is the centre of a circle or box, and the tip of a sector.
struct Shape {
  Shape() = default;
  explicit Shape(float radius) : radius(radius) {}
  Shape(float radius, float degree) : shapeType(EShape::Sector), radius(radius), degree(degree) {}
  explicit Shape(engine::Vec3 size) : shapeType(EShape::Box), size(size) {}

  // How far the area reaches in its direction.
  float Length() const;

  EShape shapeType = EShape::Circular;
  float radius = 0;   // radius of a circle or sector
  engine::Vec3 size;  // size of a box: across, unused, along its direction
  float degree = 0;   // angle between both sides of a sector
};
BOOST_DESCRIBE_STRUCT(Shape, (), (shapeType, radius, size, degree))

}  // namespace client::Vorn::ShootingGame
