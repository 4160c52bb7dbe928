#pragma once
#include "client/core/object.h"
#include "engine/ui/vertex_helper.h"

namespace client {

// Plain shapes for the meshes of charts.
class UGraphDrawer {
 public:
  // A thick line. It is the `lineIndex`th of a chain, whose texture runs on by `uv` with each line.
  static void DrawQuad(engine::VertexHelper& vh, engine::Vec2 startPos, engine::Vec2 endPos,
                       engine::Color color0, int lineIndex, float uv, float lineWidth);
  static void DrawQuad(engine::VertexHelper& vh, engine::Vec2 first, engine::Vec2 second,
                       engine::Vec2 third, engine::Vec2 four, engine::Color color0);
  static engine::UiVertex GetUIVertex(engine::Vec2 point, engine::Color color0);

  static void DrawTriangle(engine::VertexHelper& vh, engine::Vec2 p1, engine::Vec2 p2,
                           engine::Vec2 p3, engine::Color color);
  static void DrawTriangle(engine::VertexHelper& vh, engine::Vec2 p1, engine::Vec2 p2,
                           engine::Vec2 p3, engine::Color color1, engine::Color color2,
                           engine::Color color3);
  // A sector of a circle, counter-clockwise from the right. `smoothness` is the length of a step on
  // the circle.
  static void DrawSector(engine::VertexHelper& vh, engine::Vec2 p, float radius,
                         engine::Color color, float startDegree, float toDegree, float smoothness);
  static void DrawCricle(engine::VertexHelper& vh, engine::Vec2 p, float radius,
                         engine::Color color, float smoothness);
  BOOST_DESCRIBE_CLASS(UGraphDrawer, (), (), (), ())
};

}  // namespace client
