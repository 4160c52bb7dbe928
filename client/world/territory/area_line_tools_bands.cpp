/*
 * Turns linked edges into the vertices and triangles of a band that runs inside a border. TakeLoop
 * joins the edges of one loop into straight sides and marks them as processed; each builder then
 * walks the sides with their neighbours and adds to the mesh through a BandBuilder. The marks stay
 * in the caller's list, so a list serves for one build only. The triangles run clockwise seen from
 * above in all three builders.
 */
#include <cmath>
#include <stdexcept>
#include <unordered_map>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/world/territory/area_line_tools.h"

namespace client {

using engine::Color;
using engine::Vec2;
using engine::Vec3;

namespace {

// A straight stretch of a border's loop, over all its edges.
struct Side {
  Vec2 begin, end;
  Vec2 normal, forward;

  // A point beside the stretch: `along` it from its begin or its end, and `inside` the land.
  Vec2 afterBegin(float along, float inside = 0) const {
    return begin + forward * along + normal * inside;
  }
  Vec2 beforeEnd(float along, float inside = 0) const {
    return end - forward * along + normal * inside;
  }
};

// Normals are unit vectors along the axes, so the product is 1 on a straight stretch and 0 at a
// corner.
bool IsStraight(const EdgeData& edge, const EdgeData& next) {
  return std::abs(dot(edge.Normal, next.Normal)) >= 1;
}

// Takes the loop of an edge, beginning with the side on which the edge lies.
std::vector<Side> TakeLoop(std::vector<EdgeData>& edges, int id) {
  while (IsStraight(edges.at(edges.at(id).PreEdge), edges.at(id))) id = edges[id].PreEdge;
  // By now the id is that of the first edge on its side; starting in the middle would cut the side
  // in two. An unlinked edge has the neighbour -1, which at() turns into an exception instead of a
  // read outside the list.
  std::vector<Side> sides;
  for (; !edges.at(id).IsProcessed; id = edges[id].NextEdge) {
    EdgeData& edge = edges[id];
    edge.IsProcessed = true;
    if (!sides.empty() && IsStraight(edges.at(edge.PreEdge), edge)) {
      // The side grows by one edge: two cells side by side have 6 edges but 4 sides.
      sides.back().end = edge.End;
    } else {
      sides.push_back({edge.Begin, edge.End, edge.Normal, edge.Forward});
    }
  }
  return sides;
}

// The neighbours of a place in a loop.
template <class T>
const T& Before(const std::vector<T>& loop, size_t i) {
  return i == 0 ? loop.back() : loop[i - 1];
}
template <class T>
const T& After(const std::vector<T>& loop, size_t i) {
  return i + 1 == loop.size() ? loop.front() : loop[i + 1];
}

// Whether the land lies within the corner, and not around it.
bool IsOuter(const Side& before, const Side& after) {
  // The order of the arguments decides the sign: swapped, outer corners would count as inner ones.
  // Neighbouring sides meet at right angles, so the product isn't 0.
  return GameUtility::Cross(after.normal, before.normal) > 0;
}

// Where the inner borders of two sides meet.
Vec2 InnerCorner(const Side& one, const Side& other, float span) {
  // With span 1, the left side of a 10 by 10 square at the origin moves to x = 1 and the upper one
  // to z = 9, which gives (1, 9). Whole lines are crossed, since at an inner corner the point lies
  // beyond the ends of both sides.
  return AreaLineTools::IntersectionPointOfLines(one.afterBegin(0, span), one.beforeEnd(0, span),
                                                 other.afterBegin(0, span),
                                                 other.beforeEnd(0, span));
}

std::vector<Vec2> Arc(const Side& before, const Side& after, Vec2 from, Vec2 to) {
  return AreaLineTools::MakeBezierCurvePoints(from, to, before.forward, -after.forward,
                                              GameDefine::BezierSplitCount);
}

// A rounded corner: its points on the border and inside, each with the same number.
struct RoundCorner {
  RoundCorner(const Side& before, const Side& after, float span)
      : outer(IsOuter(before, after)), size(span + GameDefine::BezierSpan) {
    border = Arc(before, after, before.beforeEnd(size), after.afterBegin(size));
    float reach = outer ? 2 * size : 0;
    inside = Arc(before, after, before.beforeEnd(reach, span), after.afterBegin(reach, span));
    // The straight parts end opposite each other.
    border.front() = before.beforeEnd(straight());
    // Only one of the two arcs has its ends moved: the border's at an outer corner, from size to 2
    // * size, and the inside one at an inner corner, from 0 to size.
    border.back() = after.afterBegin(straight());
    inside.front() = before.beforeEnd(straight(), span);
    inside.back() = after.afterBegin(straight(), span);
  }

  // How far from the corner the sides are straight.
  float straight() const { return outer ? 2 * size : size; }

  bool outer;
  float size;
  std::vector<Vec2> border, inside;
};

// A pair of vertices across the band.
struct Pair {
  int border, inside;
};

// Appends to a mesh that may already hold other loops, so the indices it returns count from the
// mesh's first vertex.
class BandBuilder {
 public:
  BandBuilder(LineMesh& mesh, Color color, float height)
      : mesh_(mesh), color_(color), height_(height) {}

  int add(Vec2 point, Vec2 uv) {
    mesh_.Vertix.push_back({point.x, height_, point.y});
    mesh_.UVs.push_back({uv.x, uv.y, 0, 0});
    mesh_.LineColor.push_back(color_);
    return static_cast<int>(mesh_.Vertix.size()) - 1;
  }
  Pair addPair(Vec2 border, Vec2 inside, float along) {
    int first = add(border, {along, 1});
    return {first, add(inside, {along, 0})};
  }
  void triangle(int a, int b, int c) { mesh_.Triangles.insert(mesh_.Triangles.end(), {a, b, c}); }

 private:
  LineMesh& mesh_;
  Color color_;
  float height_;
};

// How the pattern runs through a corner, in steps: its ends are stretched.
float PatternStep(bool outer, int point) {
  // RoundCorner moves the ends of one arc, so the first and last steps there cover another
  // distance than those between.
  if (point == 1) return outer ? GameDefine::UvOffset1 : GameDefine::UvOffset3;
  if (point == GameDefine::BezierSplitCount) {
    return outer ? GameDefine::UvOffset2 : GameDefine::UvOffset4;
  }
  return 1;
}

}  // namespace

void AreaLineTools::CreateLineMeshData(std::vector<EdgeData>& edges, int beginEdgeId, Color color,
                                       float span, float height, LineMesh& mesh) {
  LUA_STATIC(AreaLineTools, CreateLineMeshData, edges, beginEdgeId, color, span, height, mesh);
  BandBuilder band(mesh, color, height);
  std::vector<Side> sides = TakeLoop(edges, beginEdgeId);
  for (size_t i = 0; i < sides.size(); ++i) {
    const Side& side = sides[i];
    // Each side gets four vertices of its own, so a lone cell makes 16 vertices and 8 triangles.
    // Both pattern values are 1 on the border and 0 inside.
    int end = band.add(side.end, {1, 1});
    int innerEnd = band.add(InnerCorner(side, After(sides, i), span), {0, 0});
    int innerBegin = band.add(InnerCorner(side, Before(sides, i), span), {0, 0});
    int begin = band.add(side.begin, {1, 1});
    band.triangle(end, innerEnd, innerBegin);
    band.triangle(end, innerBegin, begin);
  }
}

void AreaLineTools::CreateLineMeshWithCurve(std::vector<EdgeData>& edges, int beginEdgeId,
                                            Color color, float span, float height,
                                            float outLineLength, LineMesh& mesh) {
  LUA_STATIC(AreaLineTools, CreateLineMeshWithCurve, edges, beginEdgeId, color, span, height,
             outLineLength, mesh);
  BandBuilder band(mesh, color, height);
  std::vector<Side> sides = TakeLoop(edges, beginEdgeId);
  std::vector<RoundCorner> corners;  // rounded corners, each at the begin of its side
  for (size_t i = 0; i < sides.size(); ++i) {
    corners.emplace_back(Before(sides, i), sides[i], span);
  }
  // A step is 0.3 of the span, as a share of the whole border: with span 1 and a length of 40 it
  // is 0.0075.
  float step = span * 1.8f / 6 / outLineLength;
  // It starts at 0 for each loop but is divided by the length of all: a loop of 40 in a border of
  // 80 runs from 0 to 0.5.
  float done = 0;  // length of the loop that has its band
  Pair last{};
  for (size_t i = 0; i < sides.size(); ++i) {
    const RoundCorner &corner = corners[i], &next = After(corners, i);
    float sideLength = length(sides[i].end - sides[i].begin);
    // Two outer corners take 4 * size of a side, two inner ones 2 * size and a mixed pair 3 *
    // size, where size is span + BezierSpan. A side of just that length is refused too. For a
    // queued request the exception ends in ProcessSpawnLineQueue, and the half-built mesh is
    // dropped.
    if (sideLength <= corner.straight() + next.straight()) {
      throw std::runtime_error("a side of the border is too short for round corners");
    }
    float along = done / outLineLength;
    done += sideLength;
    if (i == 0) last = band.addPair(corner.border.front(), corner.inside.front(), along);
    for (int k = 1; k <= GameDefine::BezierSplitCount; ++k) {
      along += step * PatternStep(corner.outer, k);
      Pair pair = band.addPair(corner.border[k], corner.inside[k], along);
      band.triangle(pair.border, pair.inside, last.inside);
      band.triangle(pair.border, last.inside, last.border);
      last = pair;
    }
    // The last side has an end of its own where the first corner begins: the pattern
    // isn't back at 0.
    Pair end = band.addPair(next.border.front(), next.inside.front(), done / outLineLength);
    band.triangle(end.border, end.inside, last.border);
    band.triangle(last.border, end.inside, last.inside);
    last = end;
  }
}

void AreaLineTools::CreateLineMeshWithInnerAngleOutterCurve(std::vector<EdgeData>& edges,
                                                            float span, float height,
                                                            std::vector<Vec3>& vertices,
                                                            std::vector<int>& triangles,
                                                            std::vector<Vec2>& uvs) {
  LUA_STATIC(AreaLineTools, CreateLineMeshWithInnerAngleOutterCurve, edges, span, height, vertices,
             triangles, uvs);
  LineMesh mesh;
  BandBuilder band(mesh, {}, height);
  std::unordered_map<Vec2, int, engine::ExactHash, engine::ExactEqual> made;
  auto vertex = [&](Vec2 point, bool onBorder) {
    auto [place, isNew] = made.try_emplace(point);
    if (isNew) place->second = band.add(point, onBorder ? Vec2{1, 1} : Vec2{0, 0});
    return place->second;
  };
  for (int id = 0; id < static_cast<int>(edges.size()); ++id) {
    if (edges[id].IsProcessed) continue;
    std::vector<Side> sides = TakeLoop(edges, id);
    for (size_t i = 0; i < sides.size(); ++i) {
      const Side &side = sides[i], &previous = Before(sides, i), &next = After(sides, i);
      // A fan around the corner's sharp point: on the border where the land lies around the corner,
      // on the band's inner side elsewhere.
      bool outer = IsOuter(previous, side);
      int sharp =
          outer ? vertex(InnerCorner(previous, side, span), false) : vertex(side.begin, true);
      std::vector<Vec2> round =
          outer ? Arc(previous, side, previous.beforeEnd(span), side.afterBegin(span))
                : Arc(previous, side, previous.beforeEnd(0, span), side.afterBegin(0, span));
      int last = vertex(round.front(), outer);
      for (size_t k = 1; k < round.size(); ++k) {
        int point = vertex(round[k], outer);
        // The two fans turn opposite ways around their sharp points, so the order is swapped to
        // keep the triangles clockwise.
        outer ? band.triangle(sharp, last, point) : band.triangle(sharp, point, last);
        last = point;
      }
      // The band goes straight on to where the next corner begins.
      Pair begin = outer ? Pair{last, sharp} : Pair{sharp, last};
      bool outerEnd = IsOuter(side, next);
      int border = vertex(outerEnd ? side.beforeEnd(span) : side.end, true);
      // At an outer corner the next round calls InnerCorner with the same sides in the same order,
      // gets the same bits and so finds this vertex again.
      int inside =
          vertex(outerEnd ? InnerCorner(side, next, span) : side.beforeEnd(0, span), false);
      band.triangle(border, inside, begin.inside);
      band.triangle(border, begin.inside, begin.border);
    }
  }
  // What the three lists held before is replaced, and the colours of the mesh are left out.
  vertices = std::move(mesh.Vertix);
  triangles = std::move(mesh.Triangles);
  uvs.clear();
  for (const engine::Vec4& uv : mesh.UVs) uvs.push_back({uv.x, uv.y});
}

Vec2 AreaLineTools::IntersectionPointOfLines(Vec2 a1, Vec2 a2, Vec2 b1, Vec2 b2) {
  LUA_STATIC(AreaLineTools, IntersectionPointOfLines, a1, a2, b1, b2);
  float turn = GameUtility::Cross(a2 - a1, b2 - b1);
  // Parallel lines give the same answer as lines that cross in the origin, so a caller can't tell
  // the two apart.
  if (turn == 0) return {};
  return a1 + (a2 - a1) * (GameUtility::Cross(b1 - a1, b2 - b1) / turn);
}

void AreaLineTools::CreateBezierPoint(EdgeData edge, Out<Vec2> begin, Out<Vec2> end, float span) {
  LUA_STATIC(AreaLineTools, CreateBezierPoint, edge, begin, end, span);
  CreateBezierPoint_Begin(edge, begin, span);
  CreateBezierPoint_End(edge, end, span);
}

void AreaLineTools::CreateBezierPoint(Vec2 dir, Vec2& point, float span) {
  LUA_STATIC_N(2, AreaLineTools, CreateBezierPoint, dir, point, span);
  point += dir * span;
}

void AreaLineTools::CreateBezierPoint_Begin(EdgeData edge, Out<Vec2> begin, float span) {
  LUA_STATIC(AreaLineTools, CreateBezierPoint_Begin, edge, begin, span);
  // For an edge from (0, 0) to (0, 10) and span 2 this gives (0, 2), and CreateBezierPoint_End
  // gives (0, 8). With a span above half the edge's length the two points pass each other.
  begin = edge.Begin + edge.Forward * span;
}

void AreaLineTools::CreateBezierPoint_End(EdgeData edge, Out<Vec2> end, float span) {
  LUA_STATIC(AreaLineTools, CreateBezierPoint_End, edge, end, span);
  end = edge.End - edge.Forward * span;
}

std::vector<Vec2> AreaLineTools::MakeBezierCurvePoints(Vec2 startPos, Vec2 endPos,
                                                       Vec2 startTangentN, Vec2 endTangentN,
                                                       int count) {
  LUA_STATIC(AreaLineTools, MakeBezierCurvePoints, startPos, endPos, startTangentN, endTangentN,
             count);
  // Both shifted points land on the sharp corner if the ends are equally far from it: (0, 8) with
  // direction (0, 1) and (2, 10) with (-1, 0) both give (0, 10). With unequal distances that holds
  // only when the first direction runs along x and the second along y.
  return GameUtility::BezierCurve(startPos, endPos,
                                  startPos + startTangentN * std::abs(startPos.x - endPos.x),
                                  endPos + endTangentN * std::abs(startPos.y - endPos.y), count);
}

}  // namespace client
