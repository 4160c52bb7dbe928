/*
 * Gives C++ access to a Lua table that it holds by a handle. Length, writes and reads open a
 * Running on the handle's machine and work inside protect, because metamethods may run and raise
 * errors there. On a dead handle they do nothing: Length answers 0 and a read leaves its target
 * untouched.
 */
#include "client/core/lua/lua_table.h"

#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"
#include "client/core/text/text_format.h"

namespace client {

using lua::Running;

LuaTable::operator bool() const { return lua::isAlive(handle_); }
bool LuaTable::operator==(const LuaTable& other) const {
  return lua::isSame(handle_, other.handle_);
}

int LuaTable::Length() const {
  int length = 0;
  if (!*this) return length;
  Running running(*handle_->machine());
  running.protect(0, [&](lua_State* L, int base) {
    handle_->push(L);
    length = static_cast<int>(lua::lengthAt(L, base));
  });
  return length;
}

void LuaTable::Set(const Value& key, const Value& value) const {
  if (!*this) return;
  Running running(*handle_->machine());
  running.protect(0, [&](lua_State* L, int base) {
    handle_->push(L);
    lua::pushValue(L, key);
    lua::pushValue(L, value);
    lua_settable(L, base);
  });
}

void LuaTable::Read(const Value& key, const lua::Type& type, void* to) const {
  if (!*this) return;
  Running running(*handle_->machine());
  running.protect(0, [&](lua_State* L, int base) {
    handle_->push(L);
    lua::pushValue(L, key);
    lua_gettable(L, base);
    try {
      // The table stands at base, and lua_gettable has put the value in the key's place, base + 1.
      // A value of the wrong kind gets the key before its message, such as "field 'size': ...".
      lua::read(L, base + 1, type, to);
    } catch (const WrongKind& failure) {
      throw WrongKind("field '" + ToText(key) + "': " + failure.what());
    }
  });
}

void LuaTable::ReadAll(const lua::Type& type, void* to) const {
  if (!*this) return;
  Running running(*handle_->machine());
  running.protect(0, [&](lua_State* L, int base) {
    handle_->push(L);
    lua::read(L, base, type, to);
  });
}

}  // namespace client
