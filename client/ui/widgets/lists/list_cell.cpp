/*
 * Ties a cell to the Lua table that its binding function answers, and passes new items and the
 * cell's end on to functions of that table. Two helpers test whether a cell shows in a view and
 * remove copied cells.
 */
#include "client/ui/widgets/lists/list_cell.h"

#include "client/core/slips.h"
#include "engine/ui/places.h"

namespace client::Vorn::UI {

void ListCell::ToBindLuaTable(const CallLua_trans_obj& bind) {
  LUA_METHOD(ToBindLuaTable, bind);
  madeAs_ = id();
  const Value answer = bind(transform());
  table_ = answer.Is<LuaTable>() ? answer.As<LuaTable>() : LuaTable();
  if (table_) change_ = table_.Get<CallLua_t_i>("ChangeCell");
  // Checked before the return below, so that an answer without a table is reported too.
  if (bind && !change_) {
    TellDoubt("The cell " + name() + " never hears what it should show: the function that binds " +
              "it answers no table with a ChangeCell");
  }
  if (!table_) return;
  select_ = table_.Get<CallLua_t_i>("SelectCell");
  receive_ = table_.Get<CallLua_t>("OnCellReceive");
  tweenEnd_ = table_.Get<CallLua_t>("OnCellTweenEnd");
  destroy_ = table_.Get<CallLua_t>("OnCellDestory");
}

void ListCell::UpdateContent(int item) {
  LUA_METHOD(UpdateContent, item);
  // Set first, so it already holds the new item while ChangeCell runs.
  told_ = item;
  Tell(change_, item);
}

void ListCell::onDestroy() {
  LUA_METHOD(onDestroy);
  Tell(destroy_);
}

bool IsCellSeen(const Ref<engine::Transform>& cell, const Ref<engine::Transform>& view) {
  const engine::Rect own = cell->rect(), room = view->rect();
  const engine::Vec3 corner = engine::pointIn(*view, *cell, {own.x, own.top(), 0});
  return corner.x >= room.x && corner.x <= room.right() && corner.y >= room.y &&
         corner.y <= room.top();
}

void RemoveCopiedCells(const Ref<engine::Transform>& place) {
  if (!place) return;
  for (const auto& child : place->object()->children()) {
    Ref<ListCell> cell = child->get<ListCell>();
    // A copy of a cell bound under id 12 has another id but still 12 in `madeAs_`, so it goes.
    // With 0 the cell was never bound, and it stays.
    if (cell && cell->madeAs_ != 0 && cell->madeAs_ != cell->id()) destroyNow(child);
  }
}

}  // namespace client::Vorn::UI
