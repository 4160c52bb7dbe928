/*
 * Samples Bezier curves into lists of evenly spaced steps of t, not of equal length along the
 * curve. The 3D list is quadratic with one control point and takes its points from a helper; the
 * 2D one is cubic with two and works its points out in place. Nothing is stored between calls.
 */
#include "client/core/game_utility/game_utility.h"

using engine::Vec2;
using engine::Vec3;

namespace client {

// Puts the start in first and then adds segmentNum points, so 4 segments give 5 points. With
// segmentNum at 0 or below the list holds just the start.
std::vector<Vec3> GameUtility::GetBeizerList(Vec3 startPoint, Vec3 controlPoint, Vec3 endPoint,
                                             int segmentNum) {
  LUA_STATIC(GameUtility, GetBeizerList, startPoint, controlPoint, endPoint, segmentNum);
  std::vector<Vec3> points{startPoint};
  for (int i = 1; i <= segmentNum; ++i) {
    float t = static_cast<float>(i) / segmentNum;
    points.push_back(CalculateCubicBezierPoint(t, startPoint, controlPoint, endPoint));
  }
  return points;
}

// The three weights add up to 1 for any t. At t = 0.5 they are 0.25, 0.5 and 0.25, so the curve
// bends towards p1 without reaching it.
Vec3 GameUtility::CalculateCubicBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2) {
  LUA_STATIC(GameUtility, CalculateCubicBezierPoint, t, p0, p1, p2);
  float u = 1 - t;
  return u * u * p0 + 2 * u * t * p1 + t * t * p2;
}

// The tangents are control points in the same space as the ends, not directions from them. A count
// of 4 gives 5 points, and a negative count none.
std::vector<Vec2> GameUtility::BezierCurve(Vec2 startPosition, Vec2 endPosition, Vec2 startTangent,
                                           Vec2 endTangent, int count) {
  LUA_STATIC(GameUtility, BezierCurve, startPosition, endPosition, startTangent, endTangent, count);
  std::vector<Vec2> points;
  for (int i = 0; i <= count; ++i) {
    float t = engine::divide(static_cast<float>(i), count);
    float u = 1 - t;
    points.push_back(startPosition * (u * u * u) + startTangent * (3 * u * u * t) +
                     endTangent * (3 * u * t * t) + endPosition * (t * t * t));
  }
  return points;
}

}  // namespace client
