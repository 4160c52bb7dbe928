/*
 * Recolours a graphic's vertices by height, blending from the bottom colour to the top one. Each
 * mesh pass notes the colours it used; the late update compares them with the present ones and
 * marks the graphic when they differ, which leads to the next pass.
 */
#include "client/ui/widgets/ufont_gradient.h"

#include "engine/base/record.h"

namespace client {
namespace {

uint8_t Between(uint8_t from, uint8_t to, float way) {
  return static_cast<uint8_t>(engine::toInt(engine::lerp(from, to, way)));
}

}  // namespace

UFontGradient::UFontGradient() {
  LUA_CONSTRUCTOR(UFontGradient);
  join(engine::Pass::LateUpdate);
}

// Draws the graphic again when the rules have changed the colours.
void UFontGradient::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (topColor != shownTop_ || bottomColor != shownBottom_) markGraphic();
}

void UFontGradient::modifyMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(modifyMesh, mesh);
  // Noted even for an empty mesh, or lateUpdate would go on marking the graphic.
  shownTop_ = topColor;
  shownBottom_ = bottomColor;
  auto& vertices = mesh.vertices();
  if (vertices.empty()) return;
  auto height = [](const engine::UiVertex& vertex) { return vertex.position.y; };
  auto [lowest, highest] = std::ranges::minmax(vertices, {}, height);
  float from = height(lowest), span = height(highest) - from;
  for (engine::UiVertex& vertex : vertices) {
    // With heights from 10 to 30, a vertex at 15 gets 5 / 20 = 0.25, a quarter of the way to the
    // top colour.
    float way = engine::divide(height(vertex) - from, span);
    const int shown = useGraphicAlpha ? vertex.color.a : 255;  // the graphic may be fading
    vertex.color = {Between(bottomColor.r, topColor.r, way),
                    Between(bottomColor.g, topColor.g, way),
                    Between(bottomColor.b, topColor.b, way),
                    static_cast<uint8_t>(Between(bottomColor.a, topColor.a, way) * shown / 255)};
  }
}

REGISTER_TYPE(UFontGradient);

}  // namespace client
