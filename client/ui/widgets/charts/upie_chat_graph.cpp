/*
 * Draws a pie as four sectors, two of them shadows, from the angle and colours in its fields. The
 * part given by the rate runs clockwise from the right and the rest counter-clockwise, so their
 * angles add up to 360 degrees.
 */
#include "client/ui/widgets/charts/upie_chat_graph.h"

#include <cmath>

#include "client/ui/widgets/charts/ugraph_drawer.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Color;

void UPieChatGraph::wake() {
  LUA_METHOD(wake);
  place().setPivot({0.5f, 0.5f});
}

void UPieChatGraph::setRateAngle(float rate, const Color& sectorColor, const Color& otherColor) {
  LUA_METHOD(setRateAngle, rate, sectorColor, otherColor);
  this->sectorColor = sectorColor;
  this->otherColor = otherColor;
  drawAngle = engine::toInt(rate * 360);
  markVertices();
}

void UPieChatGraph::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  constexpr float shadowFall = -3.077684f;  // how far the shadow falls for each step to the right
  otherAngle_ = 360 - static_cast<float>(drawAngle);
  float middle = static_cast<float>(drawAngle) / 2 * engine::degreesToRadians;
  // The part moves out along its middle, and the sine is negative because it lies clockwise: 90
  // degrees and an offset of 10 give about (7.07, -7.07).
  sectorPos_ = {sectorOffsetRadius * std::cos(middle), -sectorOffsetRadius * std::sin(middle)};
  shadowOffsetPos_ = {shadowOffset, shadowOffset * shadowFall};
  const float radius = place().rect().width / 2 - 2 * offsetDis;
  auto draw = [&](const engine::Vec2& center, float toDegree, const Color& tone) {
    UGraphDrawer::DrawSector(mesh, center, radius, tone, 0, toDegree, smoothness);
  };
  auto pulledOut = static_cast<float>(-drawAngle);
  // Shadows go first, so that both parts of the pie cover them.
  draw(shadowOffsetPos_, otherAngle_, shadowColor);
  draw(sectorPos_ + shadowOffsetPos_, pulledOut, shadowColor);
  draw({}, otherAngle_, otherColor);
  draw(sectorPos_, pulledOut, sectorColor);
}

REGISTER_TYPE(UPieChatGraph);

}  // namespace client
