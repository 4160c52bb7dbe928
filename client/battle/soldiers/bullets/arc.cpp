/*
 * Moves a point from start to stop along a parabola, by length on the ground and not by time.
 */
#include "client/battle/soldiers/bullets/arc.h"

#include <cmath>

namespace client {

Arc::Arc(const engine::Vec3& start, const engine::Vec3& stop, float height)
    : start(start),
      stop(stop),
      place(start),
      height(height),
      heading(headingTo(start, stop)),
      total(engine::length(engine::Vec2{stop.x - start.x, stop.z - start.z})) {}

float Arc::headingTo(const engine::Vec3& start, const engine::Vec3& stop) {
  return std::atan2(stop.x - start.x, stop.z - start.z) * engine::radiansToDegrees;
}

void Arc::step(float length) {
  flown = std::min(flown + length, total);
  if (isOver()) {  // a step past the end of the arc would lead under the ground
    place = stop;
    return;
  }
  float radians = heading * engine::degreesToRadians;
  // Zero at both ends and equal to height half way: height 3, total 10 and flown 5 give 4 * 3 * 5
  // * 5 / 100 = 3. A zero total has already returned above.
  float rise = 4 * height * flown * (total - flown) / (total * total);
  place.x += std::sin(radians) * length;
  place.z += std::cos(radians) * length;
  place.y = engine::lerpUnclamped(start.y, stop.y, flown / total) + rise;
}

}  // namespace client
