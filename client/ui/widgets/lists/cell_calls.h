#pragma once
#include "client/core/object.h"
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

}  // namespace client::Vorn::UI
