/*
 * Finds points on quadratic and cubic curves by blending lerps, and rounds a 2D line's corners
 * with such curves. The cubic form blends two quadratic ones; the path form walks the line corner
 * by corner, carrying the end of one curve over as the start for the next.
 */
#include "client/core/game_utility/bezier.h"

#include "client/core/object.h"

using engine::lerp;
using engine::Vec2;
using engine::Vec3;

namespace client {
namespace {

template <class T>
T Quadratic(const T& a, const T& b, const T& c, float t) {
  return lerp(lerp(a, b, t), lerp(b, c, t), t);
}

Vec2 Toward(const Vec2& from, const Vec2& to, float distance) {
  return from + normalized(to - from) * distance;
}

}  // namespace

Vec3 Bezier::EvaluateQuadratic(Vec3 a, Vec3 b, Vec3 c, float t) {
  LUA_STATIC(Bezier, EvaluateQuadratic, a, b, c, t);
  return Quadratic(a, b, c, t);
}

Vec2 Bezier::EvaluateQuadratic(Vec2 a, Vec2 b, Vec2 c, float t) {
  LUA_STATIC_N(2, Bezier, EvaluateQuadratic, a, b, c, t);
  return Quadratic(a, b, c, t);
}

Vec3 Bezier::EvaluateCubic(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t) {
  LUA_STATIC(Bezier, EvaluateCubic, a, b, c, d, t);
  return lerp(EvaluateQuadratic(a, b, c, t), EvaluateQuadratic(b, c, d, t), t);
}

std::vector<Vec2> Bezier::EvaluateQuadPath(std::vector<Vec2> pos, float offsetCornerDistance,
                                           float lineSteps) {
  LUA_STATIC(Bezier, EvaluateQuadPath, pos, offsetCornerDistance, lineSteps);
  // Without an inner corner there is nothing to round. This also keeps an empty list away from
  // `front()` below.
  if (pos.size() < 3) return pos;
  std::vector<Vec2> line{pos.front()};
  line.reserve(pos.size() * 3);
  Vec2 begin = pos.front();
  for (size_t i = 1; i + 1 < pos.size(); ++i) {
    Vec2 corner = pos[i], next = pos[i + 1];
    // After a shared stretch, `begin` may already be nearer than the offset and then stays. With
    // offset 2 and corners 3 apart, one curve ends at 1.5 and the next starts there.
    if (distance(begin, corner) >= offsetCornerDistance) {
      begin = Toward(corner, begin, offsetCornerDistance);
    }
    // The next corner of the line may need as much room for its curve, so a short stretch is shared
    // in the middle.
    bool roomForBoth = distance(next, corner) >= 2 * offsetCornerDistance;
    Vec2 end = roomForBoth ? Toward(corner, next, offsetCornerDistance) : (corner + next) / 2;
    // With `lineSteps` 4, t runs 0, 0.25, 0.5, 0.75, 1. The float divisor prevents integer
    // division.
    for (int step = 0; step <= lineSteps; ++step) {
      line.push_back(EvaluateQuadratic(begin, corner, end, step / lineSteps));
    }
    begin = end;
  }
  line.push_back(pos.back());
  return line;
}

}  // namespace client
