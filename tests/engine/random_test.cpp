/*
 * Checks that a restart repeats the draws, that ranges keep their bounds, and that identifiers do
 * not depend on the start value.
 */
#include "engine/math/random.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

using namespace engine;

TEST(Random, SameStartGivesSameDraws) {
  auto draw = [] {
    Random::restart(42);
    std::vector<float> drawn;
    for (int i = 0; i < 10; ++i) drawn.push_back(Random::value());
    return drawn;
  };
  EXPECT_EQ(draw(), draw());
}

TEST(Random, DrawsStayWithinTheirRange) {
  RandomStream stream(1);
  std::set<int> drawn;
  for (int i = 0; i < 1000; ++i) {
    drawn.insert(stream.range(-2, 2));
    // The bounds of a float range may come in either order. An int range leaves out its upper
    // bound and gives the first if the second is not above it.
    float real = stream.range(3.f, 1.f);
    EXPECT_TRUE(real >= 1 && real <= 3);
    EXPECT_LE(length(stream.insideUnitSphere()), 1.0001f);
    EXPECT_NEAR(length(stream.direction()), 1, 1e-4);
  }
  EXPECT_EQ(drawn, (std::set<int>{-2, -1, 0, 1}));
  EXPECT_EQ(stream.range(5, 5), 5);
  EXPECT_EQ(stream.range(5, -5), 5);
  // The width of this range, 2^32 - 1, does not fit into an int.
  EXPECT_LT(stream.range(INT32_MIN, INT32_MAX), INT32_MAX);
}

TEST(Random, IdentifiersAreNewAndIgnoreTheStartValue) {
  Random::restart(1);
  std::string first = newGuid();
  Random::restart(1);
  EXPECT_NE(first, newGuid());
  EXPECT_TRUE(std::regex_match(
      first, std::regex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}")));
}
