#pragma once
#include "engine/math/math.h"

namespace client {

// How homing missiles turn and arrive.
struct Homing {
  static constexpr float ahead = 30;      // degrees to the goal within which missiles gain speed
  static constexpr float atOnce = 10000;  // a turn rate in degrees per second that leaves no delay

  // A heading, turned toward the direction by so many degrees at most.
  static engine::Vec3 turn(const engine::Vec3& heading, const engine::Vec3& direction,
                           float degrees) {
    float share = engine::divide(degrees, angle(heading, direction), 1);
    return normalized(slerp(heading, direction, share));
  }

  // The end of a missile's way in one frame. If the way passes within reach of the goal
  // it ends there.
  static engine::Vec3 fly(const engine::Vec3& from, const engine::Vec3& to,
                          const engine::Vec3& goal, float reach) {
    engine::Vec3 way = to - from;
    float share = engine::divide(dot(goal - from, way), dot(way, way));
    engine::Vec3 nearest = lerp(from, to, share);
    return distance(nearest, goal) < reach ? nearest : to;
  }
};

}  // namespace client
