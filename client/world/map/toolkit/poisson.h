#pragma once
#include <optional>
#include <vector>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// Scatters points over a rectangle or a circle so that they keep their distance from each other:
// Bridson's sampling of Poisson discs, with distances between two radii. Set what it goes by,
// then sample.
class Poisson {
 public:
  using Vec2 = engine::Vec2;
  static constexpr int DefaultPointsPerIteration = 30;

  static std::vector<Vec2> SampleCircle(Vec2 center, float radius, int pointsPerIteration);
  static std::vector<Vec2> SampleRectangle(Vec2 topLeft, Vec2 lowerRight);
  static std::vector<Vec2> SampleRectangle(Vec2 topLeft, Vec2 lowerRight, int pointsPerIteration);
  // Samples a rectangle. No point is farther from the middle than the rejection distance.
  static std::vector<Vec2> Sample(Vec2 topLeft, Vec2 lowerRight,
                                  std::optional<float> rejectionDistance, int pointsPerIteration);
  static bool IsInCircle(Vec2 point);
  static Vec2 GenerateRandomAround(Vec2 center, float minimumDistance);

  // Distances of points; the second must be above 0.
  static inline float MinRadius = 0, MaxRadius = 0;
  static inline int TotalCount = 0;  // sampling ends at so many points
  // Distances come from a texture: far apart where it is dark.
  static inline bool IsUseNoiseDistance = false;
  static inline bool IsCircle = false;
  static inline Vec2 Center;
  static inline float R = 0;
  BOOST_DESCRIBE_CLASS(Poisson, (),
                       (DefaultPointsPerIteration, MinRadius, MaxRadius, TotalCount,
                        IsUseNoiseDistance, IsCircle, Center, R),
                       (), ())
};

}  // namespace client
