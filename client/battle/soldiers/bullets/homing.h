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

  // Where a frame's way leads: no further than past its goal, if that comes within reach.
  static engine::Vec3 fly(const engine::Vec3& from, const engine::Vec3& to,
                          const engine::Vec3& goal, float reach) {
    engine::Vec3 way = to - from;
    float share = engine::divide(dot(goal - from, way), dot(way, way));
    engine::Vec3 nearest = lerp(from, to, share);
    return distance(nearest, goal) < reach ? nearest : to;
  }
};

}  // namespace client
