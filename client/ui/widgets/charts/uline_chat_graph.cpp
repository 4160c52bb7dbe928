/*
 * Builds a mesh of an upright axis and a line through points. The points are kept as shares of the
 * area and turned into places when they are set or the size changes. With fewer than two points
 * the axis stands alone.
 */
#include "client/ui/widgets/charts/uline_chat_graph.h"

#include "client/ui/widgets/charts/ugraph_drawer.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Color;
using engine::Vec2;

void ULineChatGraph::wake() {
  LUA_METHOD(wake);
  if (!material()) engine::Log::error("chat material missing");
  place().setPivot({0, 0});
}

void ULineChatGraph::SetPosData(const std::vector<Vec2>& points) {
  LUA_METHOD(SetPosData, points);
  points_ = points;
  PlacePoints();
}

// Places the points again, since a screen is often filled before it has its size.
void ULineChatGraph::onResize() {
  LUA_METHOD(onResize);
  Graphic::onResize();
  if (!points_.empty()) PlacePoints();
}

void ULineChatGraph::PlacePoints() {
  LUA_METHOD(PlacePoints);
  const Vec2 size = place().rect().size(), margin{offsetDis, offsetDis};
  drawLines.clear();
  for (const Vec2& point : points_) {
    // In a chart of 230 by 130 with margins of 15, the point (0.5, 1) lands at (115, 115).
    drawLines.push_back(scaled(point, size - margin * 2) + margin);
  }
  markVertices();
}

void ULineChatGraph::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  // The cast comes before the subtraction, so an empty list gives -1 and not a huge unsigned
  // number.
  auto segments = static_cast<int>(drawLines.size()) - 1;
  float share = segments > 0 ? 1 / static_cast<float>(segments) : 1;
  UGraphDrawer::DrawQuad(mesh, {0, place().rect().height}, {0, -1.5f}, lineColor, 0, share, 6);
  if (segments < 1) return;
  auto markEnds = [&](float radius, const Color& tone) {
    UGraphDrawer::DrawCricle(mesh, drawLines.front(), radius, tone, 2);
    UGraphDrawer::DrawCricle(mesh, drawLines.back(), radius, tone, 2);
  };
  markEnds(10, color());
  for (int i = 0; i < segments; ++i) {
    UGraphDrawer::DrawQuad(mesh, drawLines[i], drawLines[i + 1], color(), i, share, 10);
  }
  // Drawn after the line, the white discs cover its ends and leave rings 2 wide.
  markEnds(8, Color::white);
}

REGISTER_TYPE(ULineChatGraph);

}  // namespace client
