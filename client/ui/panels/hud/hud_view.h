#pragma once
#include "engine/math/math.h"

namespace client {

// How the world shows on the user interface at one moment.
struct HudView {
  // Turns places of the world into places of the camera's picture, from -1 to 1.
  engine::Mat4 picture;
  // Place and size of the camera's picture, in units of the user interface.
  engine::Vec2 origin, size;
  float scale = 1;  // the size of elements that stand for things in the world

  engine::Vec2 Place(const engine::Vec3& point) const {
    engine::Vec3 seen = transformPoint(picture, point);
    return origin + scaled(size, engine::Vec2{seen.x + 1, seen.y + 1} / 2);
  }
};
BOOST_DESCRIBE_STRUCT(HudView, (), (picture, origin, size, scale))

}  // namespace client
