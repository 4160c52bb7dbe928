/*
 * Answers whether areas on the ground overlap, computes points of Bezier curves, and helps with
 * meshes, times and scene objects. The hit tests work in the plane of x and z, so height plays no
 * part. CircleHitOther picks the test by the kind of shape, and each test comes down to comparing
 * distances. The functions share no fields, so they may be called in any order.
 */
#include "client/shooter/level/utils.h"

#include "client/shooter/level/game_define.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/navigation.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

Vec2 Flat(Vec3 place) { return {place.x, place.z}; }
// Where a value lies: -1 below a range, 0 in it, 1 above.
int SideOf(float value, float center, float width) {
  // With centre 10 and width 4, 7 gives -1, 8 to 12 give 0, and 13 gives 1.
  return value < center - width / 2 ? -1 : value > center + width / 2;
}

}  // namespace

bool CanWalkFrom(Vec3 place) {
  constexpr float aFewSteps = 5;
  // Height is dropped first, so a place in the air is judged by the ground at its x and z.
  const Vec3 there = OnGround(place);
  // The second question takes longer, and finds no ground that lies higher.
  return engine::Navigation::connects(there, there) ||
         engine::Navigation::nearest(there, aFewSteps).has_value();
}

// Hit tests between areas on the ground

bool Utils::CircleHitOther(Vec3 circlePivot1, float circleRadius1, Vec3 shapePivot,
                           float shapeDegree, Shape shape) {
  LUA_STATIC(Utils, CircleHitOther, circlePivot1, circleRadius1, shapePivot, shapeDegree, shape);
  switch (shape.shapeType) {
    case EShape::Circular:
      return CircleHitCircle(circlePivot1, circleRadius1, shapePivot, shape.radius);
    case EShape::Box:
      return CircleHitRect(circlePivot1, circleRadius1,
                           {shapePivot.x, shapePivot.z, shape.size.x, shape.size.z}, shapeDegree);
    case EShape::Sector:
      // Here shapePivot is the sector's tip, and at degree 0 the middle line runs along z.
      return CircleHitSector(circlePivot1, circleRadius1, shapePivot,
                             shapePivot + Turned({0, 0, shape.radius}, shapeDegree), shape.degree);
  }
  return false;
}

bool Utils::CircleHitCircle(Vec3 circlePivot1, float circleRadius1, Vec3 circlePivot2,
                            float circleRadius2) {
  LUA_STATIC(Utils, CircleHitCircle, circlePivot1, circleRadius1, circlePivot2, circleRadius2);
  return CircleHitCircle(Flat(circlePivot1), circleRadius1, Flat(circlePivot2), circleRadius2);
}
bool Utils::CircleHitCircle(Vec2 circlePivot1, float circleRadius1, Vec2 circlePivot2,
                            float circleRadius2) {
  LUA_STATIC_N(2, Utils, CircleHitCircle, circlePivot1, circleRadius1, circlePivot2, circleRadius2);
  Vec2 way = circlePivot1 - circlePivot2;
  float reach = circleRadius1 + circleRadius2;
  // The strict comparison lets radii 1 and 2 at distance 3 miss, since 9 < 9 is false.
  return dot(way, way) < reach * reach;
}

bool Utils::CircleHitRect(Vec3 circlePivot, float circleRadius, Rect rect, float rectDegree) {
  LUA_STATIC(Utils, CircleHitRect, circlePivot, circleRadius, rect, rectDegree);
  return CircleHitRect(Flat(circlePivot), circleRadius, rect, rectDegree);
}
bool Utils::CircleHitRect(Vec2 circlePivot, float circleRadius, Rect rect, float rectDegree) {
  LUA_STATIC_N(2, Utils, CircleHitRect, circlePivot, circleRadius, rect, rectDegree);
  // Instead of the rectangle, the circle's centre is turned, backwards around the rectangle's
  // centre, so that the last overload needs only upright sides.
  if (rectDegree != 0) {
    Vec3 way{circlePivot.x - rect.x, 0, circlePivot.y - rect.y};
    // Half the sum of the sides is at least half the diagonal, 7 against 5 for sides 6 and 8, so
    // this drops no real hit.
    float farthest = (rect.width + rect.height) / 2 + circleRadius;  // farther than any corner
    if (dot(way, way) > farthest * farthest) return false;  // most areas are too far apart to touch
    way = Turned(way, -rectDegree);
    circlePivot = {rect.x + way.x, rect.y + way.z};
  }
  return CircleHitRect(circlePivot, circleRadius, rect);
}
bool Utils::CircleHitRect(Vec2 circlePivot, float circleRadius, Rect rect) {
  LUA_STATIC_N(3, Utils, CircleHitRect, circlePivot, circleRadius, rect);
  int x = SideOf(circlePivot.x, rect.x, rect.width), y = SideOf(circlePivot.y, rect.y, rect.height);
  if (x == 0) return y == 0 || std::abs(circlePivot.y - rect.y) <= rect.height / 2 + circleRadius;
  if (y == 0) return std::abs(circlePivot.x - rect.x) <= rect.width / 2 + circleRadius;
  // Outside both ranges the nearest point is a corner, which the signs x and y choose. For a 4 by
  // 2 rectangle around 0, a circle at (5, 5) is measured from (2, 1): the distance is 5, so radius
  // 5 just touches.
  return InRange(circlePivot.x, circlePivot.y, rect.x + x * rect.width / 2,
                 rect.y + y * rect.height / 2, circleRadius);
}

bool Utils::CircleHitSector(Vec3 circlePivot, float r, Vec3 shapePivot, Vec3 shapeFarPivot,
                            float theta) {
  LUA_STATIC(Utils, CircleHitSector, circlePivot, r, shapePivot, shapeFarPivot, theta);
  Vec2 c = Flat(circlePivot), o = Flat(shapePivot);
  float reach = distance(Flat(shapeFarPivot), o) + r;
  // Must come before the angle test, which knows only directions and would accept a circle at any
  // distance.
  if (!InRange(c.x, c.y, o.x, o.y, reach)) return false;
  Vec3 axis{shapeFarPivot.x - shapePivot.x, 0, shapeFarPivot.z - shapePivot.z};
  Vec2 left = Flat(shapePivot + Turned(axis, -theta / 2));
  Vec2 right = Flat(shapePivot + Turned(axis, theta / 2));
  Vec2 way = c - o, ahead = Flat(axis);
  float edge = std::cos(theta / 2 * engine::degreesToRadians);
  // Nothing is divided here, so a centre right on the tip gives 0 >= 0 and counts as between. For
  // theta 90 the edge is cos 45, about 0.707.
  bool isBetween = dot(way, ahead) >= edge * length(way) * length(ahead);
  // A circle whose centre lies outside the angle may still reach over one of the two sides.
  return isBetween || IsCircleIntersectLineSeg(c.x, c.y, r, o.x, o.y, left.x, left.y) ||
         IsCircleIntersectLineSeg(c.x, c.y, r, o.x, o.y, right.x, right.y);
}

float Utils::EvaluatePointToLine(float x, float y, float x1, float y1, float x2, float y2) {
  LUA_STATIC(Utils, EvaluatePointToLine, x, y, x1, y1, x2, y2);
  // From (0, 0) to (1, 0), the point (0, 1) gives -1 and (0, -1) gives 1. The size grows with the
  // distance between the two given points, so it is no plain distance.
  return (y2 - y1) * x + (x1 - x2) * y + (y1 * x2 - x1 * y2);
}

bool Utils::IsCircleIntersectLineSeg(float x, float y, float r, float x1, float y1, float x2,
                                     float y2) {
  LUA_STATIC(Utils, IsCircleIntersectLineSeg, x, y, r, x1, y1, x2, y2);
  Vec2 point{x, y}, from{x1, y1}, way = Vec2{x2, y2} - from;
  // From (0, 0) to (4, 0), the point (6, 1) has the share 24 / 16, which is clamped to 1, so the
  // end (4, 0) is nearest.
  float share = engine::clamp01(engine::divide(dot(point - from, way), dot(way, way)));
  Vec2 nearest = from + way * share;
  return InRange(x, y, nearest.x, nearest.y, r);
}

bool Utils::InRange(float x1, float y1, float x2, float y2, float range) {
  LUA_STATIC(Utils, InRange, x1, y1, x2, y2, range);
  // Squaring makes a negative range act like a positive one.
  return (x1 - x2) * (x1 - x2) + (y1 - y2) * (y1 - y2) <= range * range;
}

bool Utils::RectCollide(Rect a, Rect b) {
  LUA_STATIC(Utils, RectCollide, a, b);
  // Here x and y are the lower edges, not the centre as in CircleHitRect.
  return a.x <= b.right() && b.x <= a.right() && a.y <= b.top() && b.y <= a.top();
}

// Points of curves

Vec3 Utils::Bezier2(Vec3 start, Vec3 control, Vec3 end, float t) {
  LUA_STATIC(Utils, Bezier2, start, control, end, t);
  float u = 1 - t;
  // The weights add up to 1: at t 0.5 they are 0.25, 0.5 and 0.25. t isn't clamped, so values
  // outside 0 to 1 run on beyond the ends.
  return start * (u * u) + control * (2 * t * u) + end * (t * t);
}
Vec3 Utils::Bezier3(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end, float t) {
  LUA_STATIC(Utils, Bezier3, start, control1, control2, end, t);
  float u = 1 - t;
  return start * (u * u * u) + control1 * (3 * t * u * u) + control2 * (3 * t * t * u) +
         end * (t * t * t);
}

std::vector<Vec3> Utils::Bezier2Path(Vec3 start, Vec3 control, Vec3 end, int pointCount) {
  LUA_STATIC(Utils, Bezier2Path, start, control, end, pointCount);
  std::vector<Vec3> points;
  // With 4 points t is 0.25, 0.5, 0.75 and 1, so the last point is `end`. A count of 0 or less
  // gives an empty path.
  for (int i = 1; i <= pointCount; ++i) {
    points.push_back(Bezier2(start, control, end, static_cast<float>(i) / pointCount));
  }
  return points;
}
std::vector<Vec3> Utils::Bezier3Path(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end,
                                     int pointCount) {
  LUA_STATIC(Utils, Bezier3Path, start, control1, control2, end, pointCount);
  std::vector<Vec3> points;
  for (int i = 1; i <= pointCount; ++i) {
    points.push_back(Bezier3(start, control1, control2, end, static_cast<float>(i) / pointCount));
  }
  return points;
}

// Small helpers

Ref<engine::Mesh> Utils::CreateNormalGrid(int xWidth, int yWidth) {
  LUA_STATIC(Utils, CreateNormalGrid, xWidth, yWidth);
  Ref<engine::Mesh> mesh = New<engine::Mesh>();
  // Neighbouring cells share vertices, so each row has one more vertex than cells. The triangles
  // below rely on this order, row by row.
  for (int i = 0; i <= yWidth; ++i) {
    for (int j = 0; j <= xWidth; ++j) {
      mesh->vertices.push_back(Vec3{static_cast<float>(j), static_cast<float>(i), 0} *
                               GameDefine::UNIT_LENGTH);
      mesh->uv.push_back({engine::divide(static_cast<float>(j), static_cast<float>(xWidth)),
                          engine::divide(static_cast<float>(i), static_cast<float>(yWidth)), 0, 0});
    }
  }
  for (int i = 0; i < yWidth; ++i) {
    for (int j = 0; j < xWidth; ++j) {
      // With xWidth 2 a row has 3 vertices, so the first cell of row 1 has v 3 and above 6, and
      // its triangles are 3, 6, 4 and 4, 6, 7. Both wind the same way and so face the same side.
      int v = i * (xWidth + 1) + j, above = v + xWidth + 1;
      mesh->triangles.insert(mesh->triangles.end(), {v, above, v + 1, v + 1, above, above + 1});
    }
  }
  return mesh;
}

bool Utils::CheckInterval(float newTime, float oldTime, float inerval) {
  LUA_STATIC(Utils, CheckInterval, newTime, oldTime, inerval);
  // With interval 2, going from 3.9 to 4.1 raises the count of whole intervals from 1 to 2.
  // Several multiples passed at once still give a single true.
  return engine::toInt(engine::divide(newTime, inerval)) >
         engine::toInt(engine::divide(oldTime, inerval));
}
bool Utils::CheckTime(float newTime, float oldTime, float time) {
  LUA_STATIC(Utils, CheckTime, newTime, oldTime, time);
  // For time 3, going from 2.9 to 3 is false and from 3 to 3.1 is true, so steps that follow on
  // each other tell the moment once.
  return oldTime <= time && newTime > time;
}

void Utils::ChangeLayer(const Ref<engine::SceneObject>& obj, int layer, bool children) {
  LUA_STATIC(Utils, ChangeLayer, obj, layer, children);
  obj->setLayer(layer);
  if (!children) return;
  // The loop runs over a copy, so changes to the list of children meanwhile can't disturb it.
  for (const Ref<engine::SceneObject>& child : std::vector(obj->children()))
    ChangeLayer(child, layer, true);
}

void Utils::ClearTrailRenderPoint(const Ref<engine::SceneObject>& obj) {
  LUA_STATIC(Utils, ClearTrailRenderPoint, obj);
  if (!obj) return;
  for (const auto& trail : obj->allInChildren<engine::TrailRenderer>()) trail->clear();
}

}  // namespace client::Vorn::ShootingGame
