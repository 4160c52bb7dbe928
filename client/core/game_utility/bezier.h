#pragma once
#include <vector>

#include "engine/math/math.h"

namespace client {

// Points on Bezier curves, found by repeated interpolation; t is kept within 0..1.
class Bezier {
 public:
  static engine::Vec3 EvaluateQuadratic(engine::Vec3 a, engine::Vec3 b, engine::Vec3 c, float t);
  static engine::Vec2 EvaluateQuadratic(engine::Vec2 a, engine::Vec2 b, engine::Vec2 c, float t);
  static engine::Vec3 EvaluateCubic(engine::Vec3 a, engine::Vec3 b, engine::Vec3 c, engine::Vec3 d,
                                    float t);

  // Rounds the inner corners of a line. Each corner becomes a curve of lineSteps + 1 points that
  // leaves the line and meets it again about offsetCornerDistance from the corner.
  static std::vector<engine::Vec2> EvaluateQuadPath(std::vector<engine::Vec2> pos,
                                                    float offsetCornerDistance, float lineSteps);
};

}  // namespace client
