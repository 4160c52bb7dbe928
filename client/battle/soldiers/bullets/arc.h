#pragma once
#include "engine/math/math.h"

namespace client {

// A flight over the ground that rises above the straight line, most of all half way.
struct Arc {
  Arc() = default;
  Arc(const engine::Vec3& start, const engine::Vec3& stop, float height);

  // The direction on the ground in degrees, from +z toward +x; 0 for points above each other.
  static float headingTo(const engine::Vec3& start, const engine::Vec3& stop);

  void step(float length);
  bool isSecondHalf() const { return flown > total / 2; }
  bool isOver() const { return total <= flown; }

  engine::Vec3 start, stop, place;
  float height = 0;
  float heading = 0;           // direction on the ground, in degrees
  float total = 0, flown = 0;  // lengths along the ground
};

}  // namespace client
