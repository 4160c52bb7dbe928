/*
 * Gives a shape's reach: the radius of round ones, the z size of a box, otherwise 0.
 */
#include "client/shooter/core/shape.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EShape);
float Shape::Length() const {
  if (shapeType == EShape::Circular || shapeType == EShape::Sector) return radius;
  return shapeType == EShape::Box ? size.z : 0;
}

}  // namespace client::Vorn::ShootingGame
