/*
 * Turns Lua table keys into C++ values that can be sorted, and back into stack values for raw
 * lookups, so that tables can be walked in a repeatable order.
 */
#include "client/core/lua/table_keys.h"

#include <algorithm>
#include <lua.hpp>

namespace client::lua {

TableKey readKey(lua_State* L, int index) {
  // Precedes the test for LUA_TNUMBER, which integers would pass as well and then become doubles.
  if (lua_isinteger(L, index)) return lua_tointeger(L, index);
  if (lua_isboolean(L, index)) return lua_toboolean(L, index) != 0;
  if (lua_type(L, index) == LUA_TNUMBER) return lua_tonumber(L, index);
  if (lua_type(L, index) != LUA_TSTRING) return std::monostate{};
  size_t size = 0;
  const char* text = lua_tolstring(L, index, &size);
  return std::string_view(text, size);
}

std::vector<TableKey> sortedKeys(lua_State* L, int table) {
  table = lua_absindex(L, table);
  std::vector<TableKey> keys;
  // The key must stay on the stack unchanged for lua_next; readKey converts nothing in place.
  for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) keys.push_back(readKey(L, -2));
  std::sort(keys.begin(), keys.end());
  return keys;
}

void pushField(lua_State* L, int table, const TableKey& key) {
  // Made absolute because the key pushed next would shift a relative index.
  table = lua_absindex(L, table);
  pushKey(L, key);
  lua_rawget(L, table);
}

void pushKey(lua_State* L, const TableKey& key) {
  if (auto number = std::get_if<long long>(&key)) {
    lua_pushinteger(L, *number);
  } else if (auto fraction = std::get_if<double>(&key)) {
    lua_pushnumber(L, *fraction);
  } else if (auto text = std::get_if<std::string_view>(&key)) {
    lua_pushlstring(L, text->data(), text->size());
  } else if (auto truth = std::get_if<bool>(&key)) {
    lua_pushboolean(L, *truth);
  } else {
    // A raw lookup with nil finds nothing, so pushField yields nil for such keys.
    lua_pushnil(L);
  }
}

}  // namespace client::lua
