/*
 * Draws integers and fractions from the engine's shared generator.
 */
#include "client/core/random_helper.h"

#include <limits>

#include "engine/math/random.h"

namespace client {

int RandomHelper::Generator::Next(int end) { return engine::Random::range(0, end); }

double RandomHelper::Generator::NextDouble() {
  constexpr int steps = std::numeric_limits<int>::max();
  // The range leaves out its end, so the largest result is (steps - 1) / steps, just below 1.
  return static_cast<double>(engine::Random::range(0, steps)) / steps;
}

}  // namespace client
