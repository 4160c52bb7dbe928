#include "client/core/game_utility/bezier.h"

#include <gmock/gmock.h>

#include "client/core/game_utility/game_utility.h"

using namespace client;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;

TEST(Bezier, KeepsItsFactorWithinTheCurve) {
  Vec3 a{0, 0, 0}, b{4, 8, 0}, c{8, 0, 4}, d{12, 0, 0};
  const std::pair<float, Vec3> cases[] = {{-1, a}, {0, a}, {0.5f, {4, 4, 1}}, {1, c}, {1.5f, c}};
  for (const auto& [t, point] : cases) EXPECT_EQ(Bezier::EvaluateQuadratic(a, b, c, t), point) << t;
  EXPECT_EQ(Bezier::EvaluateCubic(a, b, c, d, 0.5f), (Vec3{6, 3, 1.5f}));

  EXPECT_EQ(GameUtility::CalculateCubicBezierPoint(0.5f, a, b, c), (Vec3{4, 4, 1}));
  EXPECT_EQ(GameUtility::CalculateCubicBezierPoint(1.5f, a, b, c), (Vec3{12, -12, 9}));
}

TEST(Bezier, RoundsTheCornersOfALine) {
  std::vector<Vec2> bend{{0, 0}, {10, 0}, {10, 10}};
  EXPECT_THAT(Bezier::EvaluateQuadPath(bend, 2, 4),
              ElementsAre(Vec2{0, 0}, Vec2{8, 0}, Vec2{8 + 14 / 16.f, 2 / 16.f}, Vec2{9.5f, 0.5f},
                          Vec2{10 - 2 / 16.f, 2 - 14 / 16.f}, Vec2{10, 2}, Vec2{10, 10}));
  // A stretch too short for two curves is left in its middle, one too short for any at its start.
  EXPECT_EQ(Bezier::EvaluateQuadPath(bend, 6, 4)[5], (Vec2{10, 5}));
  EXPECT_EQ(Bezier::EvaluateQuadPath(bend, 11, 4)[1], (Vec2{0, 0}));
  // The second curve begins where the first one ended.
  std::vector<Vec2> steps{{0, 0}, {10, 0}, {10, 10}, {20, 10}};
  EXPECT_THAT(
      Bezier::EvaluateQuadPath(steps, 6, 1),
      ElementsAre(Vec2{0, 0}, Vec2{4, 0}, Vec2{10, 5}, Vec2{10, 5}, Vec2{15, 10}, Vec2{20, 10}));

  bend.pop_back();
  EXPECT_EQ(Bezier::EvaluateQuadPath(bend, 2, 4), bend);
}

TEST(GameUtility, ListsPointsOnCurves) {
  EXPECT_THAT(GameUtility::GetBeizerList({0, 0, 0}, {4, 0, 0}, {4, 4, 0}, 2),
              ElementsAre(Vec3{0, 0, 0}, Vec3{3, 1, 0}, Vec3{4, 4, 0}));
  EXPECT_THAT(GameUtility::GetBeizerList({1, 2, 3}, {}, {}, 0), ElementsAre(Vec3{1, 2, 3}));

  Vec2 from{8, 0}, to{0, 8}, near{16, 0}, far{0, 16};
  EXPECT_THAT(GameUtility::BezierCurve(from, to, near, far, 2), ElementsAre(from, Vec2{7, 7}, to));
  EXPECT_THAT(GameUtility::BezierCurve(from, to, near, far, 0), ElementsAre(from));
}
