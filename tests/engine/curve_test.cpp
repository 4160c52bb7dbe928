/*
 * Checks Curve and Gradient against values that can be worked out by hand: between keys, on them,
 * and beyond the ends, where the nearest key's value holds.
 */
#include "engine/math/curve.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

TEST(Curve, TwoAddedKeysMakeALineHeldAtItsEnds) {
  Curve curve;
  EXPECT_EQ(curve.evaluate(0.5f), 0);
  curve.add(1, 1);
  EXPECT_EQ(curve.evaluate(-5), 1);
  curve.add(0, 0);
  // The key that came first stays, so the curve is still 0 at time 0.
  curve.add(0, 7);  // the curve has a key at this time already
  for (float t : {0.f, 0.25f, 0.5f, 1.f}) EXPECT_NEAR(curve.evaluate(t), t, 1e-6);
  EXPECT_EQ(curve.evaluate(-1), 0);
  EXPECT_EQ(curve.evaluate(2), 1);
}

TEST(Curve, FollowsItsTangents) {
  Curve ease{{{0, 0, 0, 0}, {2, 4, 0, 0}}};
  // Flat tangents give 3s² - 2s³ of the way. A quarter along that is 0.15625, times 4 makes 0.625.
  EXPECT_NEAR(ease.evaluate(0.5f), 0.625f, 1e-6);
  EXPECT_NEAR(ease.evaluate(1), 2, 1e-6);

  constexpr float infinity = std::numeric_limits<float>::infinity();
  // An infinite tangent holds the value 3 until the next key's time.
  Curve step{{{0, 3, 0, infinity}, {1, 5, 0, 0}}};
  EXPECT_EQ(step.evaluate(0.99f), 3);
  EXPECT_EQ(step.evaluate(1), 5);
}

TEST(Gradient, BlendsColourAndAlphaApart) {
  EXPECT_TRUE(Gradient{}.evaluate(0.5f) == Color::white);
  Gradient gradient{{{{1, 0, 0, 0}, 0}, {{0, 0, 1, 0}, 1}}, {{1, 0.5f}, {0, 1}}};
  EXPECT_TRUE(gradient.evaluate(0.5f) == (Color{0.5f, 0, 0.5f, 1}));
  // The colour is three quarters of the way to blue, while alpha, with keys of its own at 0.5 and
  // 1, is halfway from 1 to 0. The alpha inside the colour keys has no effect.
  EXPECT_TRUE(gradient.evaluate(0.75f) == (Color{0.25f, 0, 0.75f, 0.5f}));
  EXPECT_TRUE(gradient.evaluate(9) == (Color{0, 0, 1, 0}));
}
