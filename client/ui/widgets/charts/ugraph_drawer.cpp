/*
 * Turns lines, four-cornered shapes, triangles, sectors and circles into vertices and indices that
 * are added to the caller's mesh. Circles are full sectors, and sectors are fans of triangles
 * around their centre. Nothing is kept between calls, so the caller's order of calls alone sets
 * the order of the shapes in the mesh.
 */
#include "client/ui/widgets/charts/ugraph_drawer.h"

#include <cmath>

namespace client {

using engine::Color;
using engine::UiVertex;
using engine::Vec2;
using engine::VertexHelper;

namespace {

UiVertex Vertex(const Vec2& point, const Color& color, const Vec2& uv) {
  UiVertex corner{};
  corner.position = {point.x, point.y, 0};
  corner.color = toColor32(color);
  corner.uv[0] = uv;
  return corner;
}

}  // namespace

void UGraphDrawer::DrawQuad(VertexHelper& vh, Vec2 startPos, Vec2 endPos, Color color0,
                            int lineIndex, float uv, float lineWidth) {
  LUA_STATIC(UGraphDrawer, DrawQuad, vh, startPos, endPos, color0, lineIndex, uv, lineWidth);
  Vec2 way = endPos - startPos;
  float length = std::hypot(way.x, way.y);
  // Two equal points give no direction, and the next line divides by the length.
  if (length == 0) return;
  way = way * (lineWidth / 2 / length);
  // Turns the half width by a right angle, to the side where y isn't negative, so the texture
  // stays upright whether the line runs left or right. From (0, 0) to (10, 0) with width 4, `way`
  // is (2, 0) and `up` is (0, 2).
  Vec2 up = way.x > 0 ? Vec2{-way.y, way.x} : Vec2{way.y, -way.x};
  float from = static_cast<float>(lineIndex) * uv, to = static_cast<float>(lineIndex + 1) * uv;
  vh.addQuad({{Vertex(startPos + up, color0, {from, 1}), Vertex(endPos + up, color0, {to, 1}),
               Vertex(endPos - up, color0, {to, 0}), Vertex(startPos - up, color0, {from, 0})}});
}

void UGraphDrawer::DrawQuad(VertexHelper& vh, Vec2 first, Vec2 second, Vec2 third, Vec2 four,
                            Color color0) {
  LUA_STATIC_N(2, UGraphDrawer, DrawQuad, vh, first, second, third, four, color0);
  vh.addQuad({{GetUIVertex(first, color0), GetUIVertex(second, color0), GetUIVertex(third, color0),
               GetUIVertex(four, color0)}});
}

UiVertex UGraphDrawer::GetUIVertex(Vec2 point, Color color0) {
  LUA_STATIC(UGraphDrawer, GetUIVertex, point, color0);
  return Vertex(point, color0, {});
}

void UGraphDrawer::DrawTriangle(VertexHelper& vh, Vec2 p1, Vec2 p2, Vec2 p3, Color color) {
  LUA_STATIC(UGraphDrawer, DrawTriangle, vh, p1, p2, p3, color);
  DrawTriangle(vh, p1, p2, p3, color, color, color);
}

void UGraphDrawer::DrawTriangle(VertexHelper& vh, Vec2 p1, Vec2 p2, Vec2 p3, Color color1,
                                Color color2, Color color3) {
  LUA_STATIC_N(2, UGraphDrawer, DrawTriangle, vh, p1, p2, p3, color1, color2, color3);
  constexpr Vec2 middle{0.5f, 0.5f};
  // Taken before the corners are added, since indices count from the start of the whole mesh.
  int first = vh.vertexCount();
  vh.add(Vertex(p1, color1, middle));
  vh.add(Vertex(p2, color2, middle));
  vh.add(Vertex(p3, color3, middle));
  vh.addTriangle(first, first + 1, first + 2);
}

void UGraphDrawer::DrawSector(VertexHelper& vh, Vec2 p, float radius, Color color,
                              float startDegree, float toDegree, float smoothness) {
  LUA_STATIC(UGraphDrawer, DrawSector, vh, p, radius, color, startDegree, toDegree, smoothness);
  constexpr float radians = 0.017453292f, wholeCircle = 6.2831855f;
  // A sector has as many steps as the whole circle would have, however small it is.
  int steps = engine::toInt(radius * wholeCircle / (smoothness <= 0 ? 2 : smoothness));
  // A circle too small for one step draws nothing, which also keeps the division below from zero.
  if (steps < 1) return;
  float start = startDegree * radians;
  float step = (toDegree - startDegree) * radians / static_cast<float>(steps);
  auto onCircle = [&](float angle) { return p + Vec2{std::cos(angle), std::sin(angle)} * radius; };
  Vec2 previous = onCircle(start);
  // Includes `steps` itself, so that the last edge ends at `toDegree`. An end below the start
  // makes `step` negative, and the fan goes clockwise.
  for (int i = 0; i <= steps; ++i) {
    Vec2 current = onCircle(start + static_cast<float>(i) * step);
    DrawTriangle(vh, p, previous, current, color);
    previous = current;
  }
}

void UGraphDrawer::DrawCricle(VertexHelper& vh, Vec2 p, float radius, Color color,
                              float smoothness) {
  LUA_STATIC(UGraphDrawer, DrawCricle, vh, p, radius, color, smoothness);
  DrawSector(vh, p, radius, color, 0, 360, smoothness);
}

}  // namespace client
