#include "client/ui/widgets/lists/cell_calls.h"

#include "engine/base/log.h"
#include "engine/ui/places.h"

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
  const engine::Rect own = cell->rect(), room = view->rect();
  const engine::Vec3 corner = engine::pointIn(*view, *cell, {own.x, own.top(), 0});
  return corner.x >= room.x && corner.x <= room.right() && corner.y >= room.y &&
         corner.y <= room.top();
}

}  // namespace client::Vorn::UI
