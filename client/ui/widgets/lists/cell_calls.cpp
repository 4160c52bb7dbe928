#include "client/ui/widgets/lists/cell_calls.h"

#include "client/scene/camera_manager.h"
#include "engine/ui/ui.h"

namespace client::Vorn::UI {

LuaTable BindCell(const CallLua_trans_obj& bind, const Ref<engine::Transform>& cell) {
  Value table = bind(cell);
  return table.Is<LuaTable>() ? table.As<LuaTable>() : LuaTable();
}

void TellCell(const CallLua_t& call, const LuaTable& table) {
  if (call) engine::guarded("cell", [&] { call(table); });
}

void TellCell(const CallLua_t_i& call, const LuaTable& table, int index) {
  if (call) engine::guarded("cell", [&] { call(table, index); });
}

bool IsCellSeen(const Ref<engine::Transform>& cell, const Ref<engine::Transform>& view) {
  Ref<engine::Camera> camera = CameraManager::Instance()->GetUICamera();
  engine::Vec3 corner = cell->worldCorners()[1];
  if (camera) corner = camera->worldToScreen(corner);
  return engine::containsScreenPoint(view, {corner.x, corner.y}, camera);
}

}  // namespace client::Vorn::UI
