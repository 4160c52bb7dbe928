#pragma once
#include "engine/math/math.h"

namespace client {

// How missiles turn.
struct Homing {
  static constexpr float ahead = 30;      // degrees within which they gain speed
  static constexpr float atOnce = 10000;  // degrees in a second

  // Turned toward the direction, by so many degrees at most.
  static engine::Vec3 turn(const engine::Vec3& heading, const engine::Vec3& direction,
                           float degrees) {
    float share = engine::divide(degrees, angle(heading, direction), 1);
    return normalized(slerp(heading, direction, share));
  }
};

}  // namespace client
