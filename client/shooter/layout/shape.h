#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

BOOST_DEFINE_ENUM_CLASS(EShape, Circular, Box, Sector)

// An area on the ground that hits what touches it. Where it lies and which way it looks comes beside it: its
// place is the centre of a circle or box, and the tip of a sector.
struct Shape {
  Shape() = default;
  explicit Shape(float radius) : radius(radius) {}
  Shape(float radius, float degree) : shapeType(EShape::Sector), radius(radius), degree(degree) {}
  explicit Shape(engine::Vec3 size) : shapeType(EShape::Box), size(size) {}

  // How far it reaches along its facing.
  float Length() const;

  EShape shapeType = EShape::Circular;
  float radius = 0;   // of a circle or sector
  engine::Vec3 size;  // of a box: across, unused, along its facing
  float degree = 0;   // between both sides of a sector
};
BOOST_DESCRIBE_STRUCT(Shape, (), (shapeType, radius, size, degree))

}  // namespace client::Vorn::ShootingGame
