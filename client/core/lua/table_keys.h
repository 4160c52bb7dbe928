#pragma once
#include <string_view>
#include <variant>
#include <vector>

struct lua_State;

namespace client::lua {

// A key of a Lua table: integer, other number, text, boolean, or none of these. Keys sort in that
// order, which is the same in every run. A text is valid as long as its table holds it.
using TableKey = std::variant<long long, double, std::string_view, bool, std::monostate>;

TableKey readKey(lua_State* L, int index);

std::vector<TableKey> sortedKeys(lua_State* L, int table);

// Pushes the table's value for one of its keys, past any metatable.
void pushField(lua_State* L, int table, const TableKey& key);

void pushKey(lua_State* L, const TableKey& key);

}  // namespace client::lua
