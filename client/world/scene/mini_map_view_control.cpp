#include "client/world/scene/mini_map_view_control.h"

#include <cmath>

#include "client/core/lua_event_manager.h"
#include "engine/base/record.h"

namespace client {

using engine::PointerEvent;
using engine::Vec2;

namespace {

void Tell(int event, const PointerEvent& pointer) { TellRules(event, {pointer.position}); }

// The corner in which the outline's inner edges meet, each so far from its outer one. `inward`
// holds the signs of the way there. The sides of a flat corner never meet: it stays where it is.
Vec2 Inner(Vec2 corner, Vec2 before, Vec2 after, Vec2 inward, float thickness) {
  float half = engine::angle(before - corner, after - corner) / 2 * engine::degreesToRadians;
  Vec2 inner = corner + engine::scaled(inward, {thickness / std::tan(half), thickness});
  return std::isfinite(inner.x) && std::isfinite(inner.y) ? inner : corner;
}

}  // namespace

void MiniMapViewControl::SetViewPos(Vec2 pos1, Vec2 pos2, Vec2 pos3, Vec2 pos4) {
  LUA_METHOD(SetViewPos, pos1, pos2, pos3, pos4);
  outA = pos1;
  outB = pos2;
  outC = pos3;
  outD = pos4;
  inA = Inner(outA, outD, outB, {1, -1}, thickness);
  inB = Inner(outB, outA, outC, {-1, -1}, thickness);
  inC = Inner(outC, outB, outD, {-1, 1}, thickness);
  inD = Inner(outD, outC, outA, {1, 1}, thickness);
  markAll();
}

void MiniMapViewControl::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  engine::UiVertex corner;
  corner.color = engine::toColor32(color());
  auto at = [&](Vec2 place) {
    corner.position = {place.x, place.y, 0};
    return corner;
  };
  mesh.addQuad({at(outA), at(outB), at(inB), at(inA)});
  mesh.addQuad({at(outB), at(outC), at(inC), at(inB)});
  mesh.addQuad({at(outC), at(outD), at(inD), at(inC)});
  mesh.addQuad({at(outD), at(outA), at(inA), at(inD)});
}

void MiniMapViewControl::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  Tell(LuaEventKey::MiniMapDrag, event);
}
void MiniMapViewControl::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  Tell(LuaEventKey::MiniMapDragEnd, event);
}

REGISTER_TYPE(MiniMapViewControl);

}  // namespace client
