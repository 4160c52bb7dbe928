/*
 * Answers geometric questions about boxes, rectangles, lines and angles, and keeps no state. Boxes
 * are compared on the ground, by x and z, while the line code works in x and y. To find where a
 * line leaves a box, each side goes through the segment test, which first crosses the endless
 * lines and then checks that the point lies on both segments. A zero vector is how that test
 * reports no crossing.
 */
#include "client/core/game_utility/game_utility.h"
#include "engine/scene/transform.h"

using engine::Box;
using engine::Rect;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace client {
namespace {

// The distance between the centres less both half sizes is negative when the spans overlap. They
// must overlap by more than 0.01: centres 0 and 2 with extents of 1 give 0 and don't count,
// centres 0 and 1.9 give -0.1 and do.
bool Overlap(float center1, float extent1, float center2, float extent2) {
  return std::abs(center1 - center2) - (extent1 + extent2) < -0.01f;
}

// Takes the ends in either order and includes both. A NaN x fails the comparisons and gives false.
bool Between(float x, float a, float b) { return std::min(a, b) <= x && x <= std::max(a, b); }

// A straight line y = slope * x + offset through two points, of which neither stands above the
// other.
struct Slant {
  // The order of declaration matters: members are initialized in this order, and offset is worked
  // out from slope.
  float slope, offset;

  Slant(const Vec3& start, const Vec3& end)
      : slope((end.y - start.y) / (end.x - start.x)), offset(start.y - start.x * slope) {}
  Vec2 At(float x) const { return {x, slope * x + offset}; }
};

// Where two straight lines cross. One of them at least must not be vertical.
Vec2 Crossing(const Vec3& startA, const Vec3& endA, const Vec3& startB, const Vec3& endB) {
  // A vertical line has no slope, so its x is put into the other line instead.
  if (startA.x == endA.x) return Slant(startB, endB).At(startA.x);
  Slant a(startA, endA);
  if (startB.x == endB.x) return a.At(startB.x);
  Slant b(startB, endB);
  // Sets both equations equal and solves for x. For y = x and y = -x + 2 that is (0 - 2) / (-1 -
  // 1) = 1, which gives the point (1, 1). Parallel lines divide by 0, and the infinite or NaN
  // result then fails the segment check in GetIntersection.
  return b.At((a.offset - b.offset) / (b.slope - a.slope));
}

}  // namespace

// Height is ignored, so boxes above one another can intersect. Boxes that just touch don't,
// because of the margin in Overlap.
bool GameUtility::IsBoundsIntersect(Box bound1, Box bound2) {
  LUA_STATIC(GameUtility, IsBoundsIntersect, bound1, bound2);
  return Overlap(bound1.center.x, bound1.extents.x, bound2.center.x, bound2.extents.x) &&
         Overlap(bound1.center.z, bound1.extents.z, bound2.center.z, bound2.extents.z);
}

// Unlike IsBoundsIntersect this has no margin: areas that share just an edge or a corner
// intersect. Each minimum must not exceed its maximum.
bool GameUtility::IsBoundsIntersectXZ(Vec3 bound1Minxz, Vec3 bound1Maxxz, Vec3 bound2Minxz,
                                      Vec3 bound2Maxxz) {
  LUA_STATIC(GameUtility, IsBoundsIntersectXZ, bound1Minxz, bound1Maxxz, bound2Minxz, bound2Maxxz);
  return bound1Maxxz.x >= bound2Minxz.x && bound1Minxz.x <= bound2Maxxz.x &&
         bound1Maxxz.z >= bound2Minxz.z && bound1Minxz.z <= bound2Maxxz.z;
}

// All four edges belong to the rectangle, so a point on the border shared by two rectangles is in
// both.
bool GameUtility::IsPosInRect(Rect rect, Vec2 pos) {
  LUA_STATIC(GameUtility, IsPosInRect, rect, pos);
  return rect.x <= pos.x && pos.x <= rect.right() && rect.y <= pos.y && pos.y <= rect.top();
}

bool GameUtility::IsRectIntersect(Rect rect1, Rect rect2) {
  LUA_STATIC(GameUtility, IsRectIntersect, rect1, rect2);
  return rect1.overlaps(rect2);
}

// Gives the upright rectangle, in the root's own space, that encloses the child's corners; a child
// turned against the root gets a larger one than its own size. A missing child or one without a
// rectangle gives an empty result, but the root must exist.
Rect GameUtility::CalculateRelativeRect(const Ref<Transform>& root, const Ref<Transform>& child) {
  LUA_STATIC(GameUtility, CalculateRelativeRect, root, child);
  if (!child || !child->isRect()) return {};
  engine::Mat4 toRoot = root->worldToLocal();
  constexpr float farthest = std::numeric_limits<float>::max();
  // Starting from the opposite extremes lets the first corner replace both values.
  Vec3 min{farthest, farthest, farthest}, max = -min;
  for (const Vec3& corner : child->worldCorners()) {
    Vec3 point = transformPoint(toRoot, corner);
    min = lowest(min, point);
    max = highest(max, point);
  }
  Vec3 size = max - min;
  return {min.x, min.y, size.x, size.y};
}

// Finds the crossing farthest from the line's start, which for a line passing through is where it
// leaves the box. With a box of extents 1 around the origin and a line from (-3, 0) to (3, 0), the
// left side is at squared distance 4 and the right at 16, so the result is (1, 0). Without a
// crossing the start itself comes back.
Vec3 GameUtility::GetRectLinePos(Box rect, Vec3 lineAStart, Vec3 lineAEnd) {
  LUA_STATIC(GameUtility, GetRectLinePos, rect, lineAStart, lineAEnd);
  float x = rect.extents.x, y = rect.extents.y;
  Vec3 upperLeft = rect.center + Vec3{-x, y, 0}, upperRight = rect.center + Vec3{x, y, 0};
  Vec3 lowerLeft = rect.center + Vec3{-x, -y, 0}, lowerRight = rect.center + Vec3{x, -y, 0};
  std::pair<Vec3, Vec3> sides[] = {{upperLeft, upperRight},
                                   {upperLeft, lowerLeft},
                                   {upperRight, lowerRight},
                                   {lowerLeft, lowerRight}};
  Vec3 farthest = lineAStart;
  for (const auto& [from, to] : sides) {
    Vec3 crossing = GetIntersection(lineAStart, lineAEnd, from, to);
    if (crossing == Vec3{}) continue;
    if (SqrDistance(crossing, lineAStart) > SqrDistance(farthest, lineAStart)) farthest = crossing;
  }
  return farthest;
}

// Pairs that are both vertical or both level are turned away first, since Crossing needs one line
// that isn't vertical. The result lies at z = 0, whatever the z of the inputs.
Vec3 GameUtility::GetIntersection(Vec3 lineAStart, Vec3 lineAEnd, Vec3 lineBStart, Vec3 lineBEnd) {
  LUA_STATIC(GameUtility, GetIntersection, lineAStart, lineAEnd, lineBStart, lineBEnd);
  bool bothVertical = lineAStart.x == lineAEnd.x && lineBStart.x == lineBEnd.x;
  bool bothLevel = lineAStart.y == lineAEnd.y && lineBStart.y == lineBEnd.y;
  if (bothVertical || bothLevel) return {};
  auto [x, y] = Crossing(lineAStart, lineAEnd, lineBStart, lineBEnd);
  bool onBoth =
      IsInsideLine(lineAStart, lineAEnd, x, y) && IsInsideLine(lineBStart, lineBEnd, x, y);
  return onBoth ? Vec3{x, y, 0} : Vec3{};
}

// Tests just the rectangle spanned by the two ends. It tells whether a point is on the segment
// only if the point is already known to be on the line.
bool GameUtility::IsInsideLine(Vec3 start, Vec3 end, float x, float y) {
  LUA_STATIC(GameUtility, IsInsideLine, start, end, x, y);
  return Between(x, start.x, end.x) && Between(y, start.y, end.y);
}

// Positive when b lies counterclockwise from a, with y pointing up: (1, 0) and (0, 1) give 1.
float GameUtility::Cross(Vec2 a, Vec2 b) {
  LUA_STATIC(GameUtility, Cross, a, b);
  return a.x * b.y - a.y * b.x;
}

// Leaves out the square root, which is enough for comparing distances.
float GameUtility::SqrDistance(Vec3 a, Vec3 b) {
  LUA_STATIC(GameUtility, SqrDistance, a, b);
  return dot(a - b, a - b);
}

Vec3 GameUtility::Vector3Max(Vec3 a, Vec3 b) {
  LUA_STATIC(GameUtility, Vector3Max, a, b);
  return highest(a, b);
}

Vec3 GameUtility::Vector3Min(Vec3 a, Vec3 b) {
  LUA_STATIC(GameUtility, Vector3Min, a, b);
  return lowest(a, b);
}

float GameUtility::CalcVectorAngle(Vec3 dir1, Vec3 dir2) {
  LUA_STATIC(GameUtility, CalcVectorAngle, dir1, dir2);
  return engine::signedYaw(dir1, dir2);
}

// Cross supplies the direction of the turn. From (1, 0) to (0, 1) it is 1, so a counterclockwise
// turn comes out negated.
float GameUtility::CalcVector2Angle(Vec2 from, Vec2 to) {
  LUA_STATIC(GameUtility, CalcVector2Angle, from, to);
  float degrees = angle(from, to);
  return Cross(from, to) > 0 ? -degrees : degrees;
}

// Scales the tangent of half the angle, as the angle itself doesn't grow in step with the width.
// Both angles are in degrees: 90 at an aspect of 2 gives 2 * atan(2), about 126.9, and an aspect
// of 1 changes nothing.
float GameUtility::ConvertHorizonFov(float fov, float aspect) {
  LUA_STATIC(GameUtility, ConvertHorizonFov, fov, aspect);
  float half = std::tan(fov * engine::degreesToRadians * 0.5f);
  return 2 * std::atan(half * aspect) * engine::radiansToDegrees;
}

}  // namespace client
