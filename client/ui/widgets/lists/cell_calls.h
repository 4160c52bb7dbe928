#pragma once
#include "client/core/object.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client::Vorn::UI {

// How the cells of all lists talk to the rules. The binding function gets a new cell and answers its
// table; the cell calls functions of that table.
using CallLua_trans_obj = Delegate<Value(Ref<engine::Transform> i)>;
using CallLua_t = Delegate<void(LuaTable table)>;
using CallLua_t_i = Delegate<void(LuaTable table, int f)>;

// Empty when the rules answer anything but a table.
LuaTable BindCell(const CallLua_trans_obj& bind, const Ref<engine::Transform>& cell);

// A failure costs this one call, and the list goes on.
void TellCell(const CallLua_t& call, const LuaTable& table);
void TellCell(const CallLua_t_i& call, const LuaTable& table, int index);

// Whether the upper left corner of a cell shows inside the view.
bool IsCellSeen(const Ref<engine::Transform>& cell, const Ref<engine::Transform>& view);

// Tells a cell that its list has made from one that came along when somebody copied the whole list. The copy
// of the list knows nothing of that one, which shows an item of the original.
struct CellOrigin {
  void Made(const engine::Component& cell) { madeAs_ = cell.id(); }
  bool IsCopied(const engine::Component& cell) const {
    return madeAs_ != 0 && madeAs_ != cell.id();
  }
  BOOST_DESCRIBE_CLASS(CellOrigin, (), (), (), (madeAs_))

 private:
  int madeAs_ = 0;  // its id then, which copies take over
};

// Before a list makes its first cells.
template <class T>
void RemoveCopiedCells(const Ref<engine::Transform>& place) {
  if (!place) return;
  for (const auto& child : place->object()->children()) {
    Ref<T> cell = child->template get<T>();
    if (cell && cell->origin.IsCopied(*cell)) destroyNow(child);
  }
}

}  // namespace client::Vorn::UI
