/*
 * Tells how far a hit area reaches, and makes the shape and its constructors known to Lua.
 */
#include "client/shooter/layout/shape.h"

#include "client/core/lua/maker.h"
#include "client/core/lua/value_members.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EShape);
LUA_MAKER(1, Shape);
LUA_MAKER(2, Shape, float);
LUA_MAKER(3, Shape, float, float);
LUA_MAKER(4, Shape, engine::Vec3);
LUA_VALUE(Shape);
LUA_VALUE_GET(Shape, Length);

float Shape::Length() const {
  if (shapeType == EShape::Circular || shapeType == EShape::Sector) return radius;
  // A box of size (2, 0, 6) reaches 6; its width plays no part.
  return shapeType == EShape::Box ? size.z : 0;
}

}  // namespace client::Vorn::ShootingGame
