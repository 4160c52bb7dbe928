#pragma once
#include <cmath>
#include <vector>

#include "client/shooter/layout/shape.h"

namespace engine {
class Mesh;
class SceneObject;
}  // namespace engine

namespace client::Vorn::ShootingGame {

inline engine::Vec3 OnGround(engine::Vec3 place) { return {place.x, 0, place.z}; }
// Whether somebody can walk from there, where he may stand a few steps beside the ground.
bool CanWalkFrom(engine::Vec3 place);
inline engine::Vec3 Turned(engine::Vec3 way, float degrees) {
  return engine::angleAxis(degrees, engine::Vec3::up) * way;
}
inline float Heading(engine::Vec3 way) {
  return std::atan2(way.x, way.z) * engine::radiansToDegrees;
}

// Whether a number that the rules tell is this value of an enum.
template <class Kind>
bool Is(int number, Kind kind) {
  return number == static_cast<int>(kind);
}

// Hit tests on the ground, curves, and small helpers of the whole shooting game. Angles are in
// degrees. Circles that only touch don't hit each other; for other areas touching is enough.
class Utils : public Object {
 public:
  static bool CircleHitOther(engine::Vec3 circlePivot1, float circleRadius1,
                             engine::Vec3 shapePivot, float shapeDegree, Shape shape);
  static bool CircleHitCircle(engine::Vec3 circlePivot1, float circleRadius1,
                              engine::Vec3 circlePivot2, float circleRadius2);
  static bool CircleHitCircle(engine::Vec2 circlePivot1, float circleRadius1,
                              engine::Vec2 circlePivot2, float circleRadius2);
  // Whether a circle touches a rectangle, whose x and y are its centre here.
  static bool CircleHitRect(engine::Vec3 circlePivot, float circleRadius, engine::Rect rect,
                            float rectDegree);
  static bool CircleHitRect(engine::Vec2 circlePivot, float circleRadius, engine::Rect rect,
                            float rectDegree);
  static bool CircleHitRect(engine::Vec2 circlePivot, float circleRadius, engine::Rect rect);
  // `shapeFarPivot` lies at the end of the sector's middle line, and `theta` is the angle between
  // its sides.
  static bool CircleHitSector(engine::Vec3 circlePivot, float r, engine::Vec3 shapePivot,
                              engine::Vec3 shapeFarPivot, float theta);
  // Tells by its sign on which side of a line a point lies; 0 for a point on the line.
  static float EvaluatePointToLine(float x, float y, float x1, float y1, float x2, float y2);
  static bool IsCircleIntersectLineSeg(float x, float y, float r, float x1, float y1, float x2,
                                       float y2);
  static bool InRange(float x1, float y1, float x2, float y2, float range);
  static bool RectCollide(engine::Rect a, engine::Rect b);

  static engine::Vec3 Bezier2(engine::Vec3 start, engine::Vec3 control, engine::Vec3 end, float t);
  static engine::Vec3 Bezier3(engine::Vec3 start, engine::Vec3 control1, engine::Vec3 control2,
                              engine::Vec3 end, float t);
  // Return `pointCount` points of a curve, without its start.
  static std::vector<engine::Vec3> Bezier2Path(engine::Vec3 start, engine::Vec3 control,
                                               engine::Vec3 end, int pointCount);
  static std::vector<engine::Vec3> Bezier3Path(engine::Vec3 start, engine::Vec3 control1,
                                               engine::Vec3 control2, engine::Vec3 end,
                                               int pointCount);

  // An upright grid of so many cells across and up.
  static Ref<engine::Mesh> CreateNormalGrid(int xWidth, int yWidth);
  // Whether the time has passed a multiple of the interval, or the given moment, since `oldTime`.
  static bool CheckInterval(float newTime, float oldTime, float inerval);
  static bool CheckTime(float newTime, float oldTime, float time);
  static void ChangeLayer(const Ref<engine::SceneObject>& obj, int layer, bool children);
  static void ClearTrailRenderPoint(const Ref<engine::SceneObject>& obj);
  BOOST_DESCRIBE_CLASS(Utils, (Object), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
