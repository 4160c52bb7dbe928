/*
 * Turns clicks and drags on the maze board into events for the rules, and tints single tiles. A
 * click becomes a ray from the camera, and the tile that it meets goes out with the board's id. A
 * drag sends its start, its sideways movement and its end. The tint is a separate static step that
 * keeps no state.
 */
#include "client/shooter/content/shoot_maze_board.h"

#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "engine/base/record.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace client {

using engine::PointerEvent;
using engine::Vec3;

void ShootMazeRaycastHelper::OnPointerClick(PointerEvent& event) {
  LUA_METHOD(OnPointerClick, event);
  auto camera = engine::Camera::main();
  if (!camera) return;
  // Looks for a tile through the point of the ground below the finger. Above the horizon that point
  // lies behind the camera.
  Vec3 eye = camera->transform()->position();
  Vec3 way = normalized(camera->screenToWorld({event.position.x, event.position.y, 1}) - eye);
  // Stretches the ray to height 0: with the eye at height 10 and way.y at -0.5 the quotient is
  // -20, so the ground point lies 20 units along the ray.
  Vec3 ground = eye - way * engine::divide(eye.y, way.y, -1.0f);
  int board = engine::Layers::bit(engine::Layers::number("MazeLayer"));
  auto hit = engine::rayNearest({eye, normalized(ground - eye)}, camera->farPlane, board);
  // A miss is sent too, with none as the tile.
  TellRules(LuaEventKey::ShootMazeClickTile, {id, hit ? hit->object->transform() : none});
}
void ShootMazeRaycastHelper::OnBeginDrag(PointerEvent& event) {
  LUA_METHOD(OnBeginDrag, event);
  event.eligibleForClick = false;  // whoever drags the board doesn't choose a tile
  TellRules(LuaEventKey::ShootMazeDragStart, {id});
}
void ShootMazeRaycastHelper::OnDrag(PointerEvent& event) {
  LUA_METHOD(OnDrag, event);
  TellRules(LuaEventKey::ShootMazeDrag, {id, event.movement.x});
}
void ShootMazeRaycastHelper::OnEndDrag(PointerEvent& event) {
  LUA_METHOD(OnEndDrag, event);
  TellRules(LuaEventKey::ShootMazeDragEnd, {id});
}

// Nothing changes if the transform is null or no mesh renderer is found for it.
void ShootMazeTileColorHelper::ChangeTileDark(const Ref<engine::Transform>& trs, bool dark) {
  LUA_STATIC(ShootMazeTileColorHelper, ChangeTileDark, trs, dark);
  auto renderer = trs ? trs->object()->inChildren<engine::MeshRenderer>(true) : none;
  if (!renderer) return;
  renderer->setValue("_MainColor",
                     dark ? engine::Color{0.72f, 0.7f, 0.6f, 1} : engine::Color::white);
}

REGISTER_TYPE(ShootMazeRaycastHelper);

}  // namespace client
