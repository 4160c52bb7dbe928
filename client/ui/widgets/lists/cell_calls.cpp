/*
 * Connects a cell with the Lua table that holds its callbacks, and tests whether a cell shows in a
 * view.
 */
#include "client/ui/widgets/lists/cell_calls.h"

#include "engine/ui/places.h"

namespace client::Vorn::UI {

void CellRules::Bind(const CallLua_trans_obj& bind, const engine::Component& cell) {
  // Noted before the rules run, so that even a cell without a table can be told from its copies.
  madeAs_ = cell.id();
  const Value answer = bind(cell.transform());
  table_ = answer.Is<LuaTable>() ? answer.As<LuaTable>() : LuaTable();
  if (!table_) return;
  change_ = table_.Get<CallLua_t_i>("ChangeCell");
  select_ = table_.Get<CallLua_t_i>("SelectCell");
  receive_ = table_.Get<CallLua_t>("OnCellReceive");
  tweenEnd_ = table_.Get<CallLua_t>("OnCellTweenEnd");
  destroy_ = table_.Get<CallLua_t>("OnCellDestory");
}

bool IsCellSeen(const Ref<engine::Transform>& cell, const Ref<engine::Transform>& view) {
  const engine::Rect own = cell->rect(), room = view->rect();
  // Both rectangles have their own coordinates, so the corner is converted to those of `room`.
  const engine::Vec3 corner = engine::pointIn(*view, *cell, {own.x, own.top(), 0});
  return corner.x >= room.x && corner.x <= room.right() && corner.y >= room.y &&
         corner.y <= room.top();
}

}  // namespace client::Vorn::UI
