/*
 * Pins down the numeric rules of the engine's math: conversions, vectors, turns, matrices,
 * projections, shapes, frame-rate independent motion and colours. Most expectations compare within
 * a tolerance through Near, while exact comparisons mark results that are defined to the last bit,
 * above all for zero, endless or degenerate input. The tests share no state, so their order
 * doesn't matter.
 */
#include "engine/math/math.h"
#include "engine/frame/frame_rate.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <unordered_map>

using namespace engine;

namespace {

constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();
constexpr float endless = std::numeric_limits<float>::infinity();

MATCHER_P2(IsNear, expected, tolerance, "") {
  *result_listener << "(" << arg.x << ", " << arg.y << ", " << arg.z << ")";
  // The tolerance is a radius around the expected point, not a limit for each component.
  return distance(arg, expected) <= tolerance;
}
auto Near(const Vec3& expected) { return IsNear(expected, 1e-4f); }

}  // namespace

TEST(Math, FloatsBecomeIntsWithADefinedAnswer) {
  EXPECT_EQ(toInt(2.9f), 2);
  EXPECT_EQ(toInt(-2.9f), -2);
  EXPECT_EQ(toInt(notANumber), 0);
  EXPECT_EQ(toInt(3e9), INT32_MAX);
  // A double holds this half exactly, so the value lies between INT32_MAX and the next whole
  // number and must not wrap around.
  EXPECT_EQ(toInt(2147483647.5), INT32_MAX);
  EXPECT_EQ(toInt(-endless), INT32_MIN);
  EXPECT_EQ(toLong(9.3e18), INT64_MAX);
  EXPECT_EQ(toLong(-1e15), -1000000000000000);
  EXPECT_EQ(roundEven(2.5f), 2);
  EXPECT_EQ(roundEven(3.5f), 4);
  // Halves go to the even neighbour: 2.5 to 2, 3.5 to 4 and -0.5 to 0.
  EXPECT_EQ(roundEven(-0.5), 0);
}

TEST(Math, DivisionNeverTraps) {
  EXPECT_EQ(divide(7, 2), 3);
  EXPECT_EQ(divide(7, 0), 0);
  EXPECT_EQ(divide(7, 0, -1), -1);
  // The true quotient, 2147483648, doesn't fit an int, so the answer stays INT32_MIN.
  EXPECT_EQ(divide(INT32_MIN, -1), INT32_MIN);
  EXPECT_EQ(divide(7, 2.f), 3.5f);
  EXPECT_EQ(divide(7.f, 0.f, 1.f), 1.f);
}

TEST(Math, CloseVectorsAreEqualButDifferentKeys) {
  Vec3 a{1, 2, 3}, b{1, 2, 3.000005f};
  EXPECT_TRUE(a == b);
  EXPECT_TRUE(a != (Vec3{1, 2, 3.001f}));
  EXPECT_TRUE((Vec2{notANumber, 0}) != (Vec2{notANumber, 0}));

  // Keys need exact equality: being close isn't transitive, and close values would have different
  // hashes. Here a and b are equal by == but fill two entries.
  std::unordered_map<Vec3, int, ExactHash, ExactEqual> map{
      {a, 1}, {b, 2}, {{0.f, notANumber, 0}, 3}};
  EXPECT_EQ(map.size(), 3u);
  EXPECT_EQ(map.at(b), 2);
  // For keys, 0 and -0 are the same, and a NaN finds itself although == on floats says otherwise.
  EXPECT_EQ(map.at({-0.f, notANumber, 0}), 3);
  std::unordered_map<Vec2i, int, ExactHash, ExactEqual> tiles{{{-1, 5}, 1}};
  EXPECT_EQ(tiles.count({-1, 5}), 1u);
  EXPECT_EQ(tiles.count({5, -1}), 0u);
}

TEST(Math, LengthsAndAngles) {
  EXPECT_THAT(normalized(Vec3{0, 3, 4}), Near({0, 0.6f, 0.8f}));
  // So short a vector counts as having no direction and becomes zero instead of a unit vector.
  EXPECT_EQ(length(normalized(Vec3{0.000009f, 0, 0})), 0);
  EXPECT_THAT(clampLength(Vec3{0, 3, 4}, 10), Near({0, 3, 4}));
  EXPECT_THAT(clampLength(Vec3{0, 3, 4}, 1), Near({0, 0.6f, 0.8f}));
  EXPECT_NEAR(angle(Vec3::forward, {-1, 0, 0}), 90, 1e-4);
  EXPECT_EQ(angle(Vec3::forward, Vec3{}), 0);
  EXPECT_NEAR(signedYaw(Vec3::forward, Vec3::right), 90, 1e-4);
  EXPECT_NEAR(signedYaw(Vec3::right, Vec3::forward), -90, 1e-4);
}

TEST(Math, Blends) {
  EXPECT_EQ(lerp(10, 20, 2), 20);
  EXPECT_EQ(lerpUnclamped(10, 20, 2), 30);
  // Equal ends leave a range of 0 to divide by; the defined answer is 0.
  EXPECT_EQ(inverseLerp(5, 5, 7), 0);
  EXPECT_EQ(inverseLerp(10, 20, 15), 0.5f);
  EXPECT_THAT(lerp(Vec3{}, Vec3{2, 4, 6}, 0.5f), Near({1, 2, 3}));

  float half = std::sqrt(0.5f);
  // The length is blended as well: half-way between 2 and 4 it is 3, at 45 degrees between the two
  // directions.
  EXPECT_THAT(slerp(Vec3{2, 0, 0}, Vec3{0, 0, 4}, 0.5f), Near({3 * half, 0, 3 * half}));
  // Opposite directions have no single arc between them, so a perpendicular one has to be chosen.
  // A plain blend would pass through zero half-way.
  for (const Vec3& way : {Vec3::forward, Vec3::right, Vec3::up, normalized(Vec3{3, 0, 4})}) {
    Vec3 opposite = slerp(way, -way, 0.5f);
    EXPECT_NEAR(length(opposite), 1, 1e-4);
    EXPECT_NEAR(dot(opposite, way), 0, 1e-4);
    EXPECT_NEAR(opposite.y, 0, 1e-4);  // an object that turns back on the ground stays upright
    EXPECT_THAT(slerp(way, -way, 1), Near(-way));
  }
}

TEST(Math, SmoothDampArrivesWithoutOvershooting) {
  Vec3 position, velocity, target{10, 0, -5};
  // A frame without length must leave the position where it is.
  position = smoothDamp(position, target, velocity, 0.3f, 0);
  EXPECT_THAT(position, Near({}));
  float left = distance(position, target);
  for (int i = 0; i < 100; ++i) {
    position = smoothDamp(position, target, velocity, 0.3f, 0.02f);
    EXPECT_LE(distance(position, target), left);
    left = distance(position, target);
  }
  EXPECT_LT(left, 0.01f);

  float value = 0, speed = 1000;
  // At a speed of 1000 one frame would lead far past 1, so the value stops at the target and the
  // speed is cleared.
  EXPECT_EQ(smoothDamp(value, 1, speed, 0.3f, 0.02f), 1);
  EXPECT_EQ(speed, 0);
}

TEST(Math, TurnsAreClockwiseFromAbove) {
  EXPECT_THAT(angleAxis(90, Vec3::up) * Vec3::forward, Near(Vec3::right));
  // Angles turn about z first, then x, then y.
  EXPECT_THAT(fromEuler(90, 90, 90) * Vec3::right, Near(Vec3::right));
  // Tipping by 30 degrees about x turns forward downwards: y = -sin 30 = -0.5 and z = cos 30 =
  // sqrt(0.75).
  EXPECT_THAT(fromEuler(30, 0, 0) * Vec3::forward, Near({0, -0.5f, std::sqrt(0.75f)}));
  EXPECT_THAT(inverse(fromEuler(10, 20, 30)) * (fromEuler(10, 20, 30) * Vec3::one),
              Near(Vec3::one));
}

TEST(Math, EulerAnglesComeBackWithinAFullCircle) {
  // The same turn can have several sets of angles, so some come back changed: {100, 0, 0} equals
  // {80, 180, 180}. Straight up or down, y and z turn about the same axis and z is folded into y:
  // {90, 50, 20} gives {90, 30, 0}. At 89.9 the angles still come back separately.
  struct {
    Vec3 in, out;
  } cases[] = {
      {{10, 20, 30}, {10, 20, 30}}, {{-10, -20, -30}, {350, 340, 330}},
      {{0, 180, 0}, {0, 180, 0}},   {{100, 0, 0}, {80, 180, 180}},
      {{90, 50, 0}, {90, 50, 0}},   {{-90, 50, 0}, {270, 50, 0}},
      {{90, 50, 20}, {90, 30, 0}},  {{89.9f, 50, 20}, {89.9f, 50, 20}},
  };
  for (auto& [in, out] : cases) EXPECT_THAT(toEuler(fromEuler(in)), IsNear(out, 0.02f));
  EXPECT_THAT(toEuler(Quat{}), Near({}));
}

TEST(Math, AllZeroQuaternionTurnsNothing) {
  EXPECT_THAT(Quat{} * Vec3::one, Near(Vec3::one));
  EXPECT_TRUE(Quat{} * fromEuler(0, 90, 0) == fromEuler(0, 90, 0));
  EXPECT_TRUE(moveTurnScale({}, Quat{}, Vec3::one) == Mat4::identity);
}

TEST(Math, LookRotationAndShortestArc) {
  // Holds the awkward cases: straight up and down, where the direction is parallel to the up axis,
  // and as a pair these two are opposite, so no single axis leads from one to the other.
  Vec3 targets[] = {{1, 2, 3}, {-1, 0, 0}, {0, 0, -2}, {0, 1, 0}, {0, -1, 0}, {1, -5, -1}};
  for (const Vec3& target : targets) {
    EXPECT_THAT(lookRotation(target) * Vec3::forward, Near(normalized(target)));
    EXPECT_GE((lookRotation(target) * Vec3::up).y, -1e-4f);
    for (const Vec3& from : targets) {
      EXPECT_THAT(fromTo(from, target) * normalized(from), Near(normalized(target)));
    }
  }
  EXPECT_TRUE(lookRotation({}) == Quat::identity);
}

TEST(Math, SlerpOfTurnsTakesTheShortWay) {
  Quat a = fromEuler(0, 350, 0), b = fromEuler(0, 30, 0);
  // From 350 to 30 the short way is 40 degrees through 0, with its middle at 10; the long way
  // would give 190.
  EXPECT_THAT(toEuler(slerp(a, b, 0.5f)), IsNear((Vec3{0, 10, 0}), 0.01f));
  EXPECT_NEAR(angle(a, b), 40, 0.01);
}

TEST(Math, RectanglesIncludeTheirLowerEdges) {
  Rect rect{0, 0, 2, 2};
  EXPECT_TRUE(rect.contains({0, 0}));
  EXPECT_FALSE(rect.contains({2, 1}));
  // Rectangles that merely touch along an edge don't overlap.
  EXPECT_FALSE(rect.overlaps({2, 0, 1, 1}));
  EXPECT_TRUE(rect.overlaps({1.5f, 1.5f, 9, 9}));
}

TEST(Math, MatricesMoveTurnScaleAndBack) {
  Mat4 m = moveTurnScale({1, 2, 3}, fromEuler(0, 90, 0), {2, 2, 2});
  // Elements 12 to 14 hold the move, as the matrix is stored column by column.
  EXPECT_EQ(m.m[12], 1);
  EXPECT_EQ(m.m[14], 3);
  // Scale comes first, then the turn, then the move: (0, 0, 1) becomes (0, 0, 2), (2, 0, 0) and at
  // last (3, 2, 3).
  EXPECT_THAT(transformPoint(m, Vec3::forward), Near({3, 2, 3}));
  EXPECT_THAT(transformDirection(m, Vec3::forward), Near({2, 0, 0}));
  EXPECT_THAT(transformPoint(inverse(m), {3, 2, 3}), Near(Vec3::forward));
  EXPECT_THAT(transformPoint(m * inverse(m), {7, 8, 9}), Near({7, 8, 9}));
  // A scale of 0 can't be undone, so the inverse is the default matrix.
  EXPECT_TRUE(inverse(moveTurnScale({1, 2, 3}, {}, {1, 0, 1})) == Mat4{});
}

TEST(Math, ProjectionsPutTheViewOnTheUnitCube) {
  Mat4 eye = view({0, 0, -10}, Quat::identity);
  Mat4 pinhole = perspective(90, 2, 1, 100) * eye;
  EXPECT_THAT(transformPoint(pinhole, {0, 0, -9}), Near({0, 0, -1}));
  // At distance 10 a view of 90 degrees reaches 10 up and, with an aspect of 2, 20 to the side.
  // Depth isn't linear: 101/99 - 200/(99 * 10) = 0.818.
  EXPECT_THAT(transformPoint(pinhole, {20, 10, 0}), IsNear((Vec3{1, 1, 0.818f}), 0.001f));
  EXPECT_THAT(transformPoint(pinhole, {0, 0, 90}), Near({0, 0, 1}));
  Mat4 flat = orthographic(-4, 4, -2, 2, 0, 20) * eye;
  EXPECT_THAT(transformPoint(flat, {4, -2, 10}), Near({1, -1, 1}));
}

TEST(Math, AMirroredViewBeginsAtTheMirror) {
  Plane water = Plane::through({0, 2, 0}, Vec3::up);
  EXPECT_THAT(transformPoint(mirror(water), {1, 5, 3}), Near({1, -1, 3}));
  Mat4 eye = view({0, 8, 0}, fromEuler(20, 0, 0)) * mirror(water);
  Vec3 normal = transformDirection(eye, Vec3::up);
  Plane seen = Plane::through(transformPoint(eye, {0, 2, 0}), normal);
  // The near plane is laid onto the water, given in view space. What lies below the water gets a
  // depth under -1 and is clipped, or it would show up in the mirror image; x must stay as it was.
  Mat4 plain = perspective(60, 1, 0.3f, 100), cut = withNearPlane(plain, seen);
  auto at = [&](const Mat4& lens, const Vec3& point) { return transformPoint(lens * eye, point); };
  EXPECT_NEAR(at(cut, {0, 2, 30}).z, -1, 1e-3f);
  EXPECT_LT(at(cut, {0, 1, 30}).z, -1);
  EXPECT_GT(at(cut, {0, 3, 30}).z, -1);
  EXPECT_LE(at(cut, {0, 3, 30}).z, 1);
  EXPECT_NEAR(at(cut, {4, 3, 30}).x, at(plain, {4, 3, 30}).x, 1e-4f);
}

TEST(Math, FrustumSeesBoxes) {
  Frustum planes = frustum(perspective(90, 1, 1, 100) * view({}, fromEuler(0, 90, 0)));
  EXPECT_TRUE(overlaps(planes, {{50, 0, 0}, Vec3::one}));
  // The view looks along x and is as wide to each side as it is deep. This box has its centre
  // outside but reaches from z = 47 to 57, so a part is seen.
  EXPECT_TRUE(overlaps(planes, {{50, 0, 52}, {5, 5, 5}}));
  EXPECT_FALSE(overlaps(planes, {{50, 0, 60}, Vec3::one}));
  EXPECT_FALSE(overlaps(planes, {{-5, 0, 0}, Vec3::one}));
  EXPECT_FALSE(overlaps(planes, {{102, 0, 0}, Vec3::one}));
  // Plane 4 is the near one at x = 1, and distances count positive towards the inside.
  EXPECT_NEAR(planes[4].distanceTo({3, 0, 0}), 2, 1e-4);
}

TEST(Math, BoxesGrowAndTurn) {
  Box box{{}, Vec3::one};
  box.grow(Vec3{3, 0, 0});
  EXPECT_THAT(box.min(), Near({-1, -1, -1}));
  EXPECT_THAT(box.max(), Near({3, 1, 1}));
  // The turn takes x to -z, so the range -1 to 3 in x becomes -3 to 1 in z.
  Box turned = transformed(moveTurnScale({10, 0, 0}, fromEuler(0, 90, 0), Vec3::one), box);
  EXPECT_THAT(turned.min(), Near({9, -1, -3}));
  EXPECT_THAT(turned.max(), Near({11, 1, 1}));
}

TEST(Math, RaysHitPlanesAheadOfThem) {
  Plane ground = Plane::through({0, 1, 0}, {0, 2, 0});
  Ray down{{5, 11, 0}, {0, -1, 0}};
  ASSERT_TRUE(hit(down, ground));
  EXPECT_THAT(down.at(*hit(down, ground)), Near({5, 1, 0}));
  EXPECT_FALSE(hit({{5, 11, 0}, {0, 1, 0}}, ground));
  EXPECT_FALSE(hit({{5, 11, 0}, {1, 0, 0}}, ground));
}

TEST(Math, WhatFollowsByAShareKeepsItsPaceAtAnyFrameRate) {
  for (int rate : {5, 10, 30, 60, 120}) {
    float left = 1, seconds = 1.0f / rate;
    for (int frame = 0; frame < rate; ++frame) left *= 1 - approach(0.1f, seconds);
    // A share of 0.1 is meant for one tunedFrame, 30 of which make a second. At any of these rates
    // 0.9^30, about 0.042, is left after a second.
    EXPECT_NEAR(left, std::pow(0.9f, 30), 0.0001f) << rate;
  }
  EXPECT_EQ(approach(0.1f, tunedFrame), 1 - 0.9f);
  // A share above 1 arrives at once, however short the frame.
  EXPECT_EQ(approach(1.5f, 0.001f), 1);
  EXPECT_EQ(approach(1, 0), 0);  // a frame without length moves nothing
}

TEST(Math, NothingThatGlidesGetsFasterByItself) {
  // A factor of 3 would speed things up, so it acts like 1: the way is 10 * 0.5 = 5 and the speed
  // stays 10.
  for (float left : {1.0f, 3.0f}) {  // of its speed after a second
    float speed = 10;
    EXPECT_EQ(coast(speed, left, 0.5f), 5) << left;
    EXPECT_EQ(speed, 10) << left;
  }
}

TEST(Math, ColoursBecomeBytes) {
  EXPECT_EQ(toColor32({0.5f, 2, -1, notANumber}), (Color32{128, 255, 0, 0}));
  // Alpha isn't converted: 0.5 stays 128 there, while the same value as red darkens to 55.
  EXPECT_EQ(toColor32(toLinear({0.5f, 0.02f, 1, 0.5f})), (Color32{55, 0, 255, 128}));
  EXPECT_EQ(toColor32(toGamma(toLinear({0.5f, 0.02f, 1, 0.5f}))), (Color32{128, 5, 255, 128}));
  EXPECT_EQ(toColor32(toColor({1, 77, 200, 254})), (Color32{1, 77, 200, 254}));
}
