#include "client/core/lua/lua_table.h"

namespace client {

LuaTable::operator bool() const { return handle_ != nullptr; }
bool LuaTable::operator==(const LuaTable& other) const { return handle_ == other.handle_; }
int LuaTable::Length() const { return 0; }
void LuaTable::Set(const Value&, const Value&) const {}
void LuaTable::Read(const Value&, const lua::Type&, void*) const {}
void LuaTable::ReadAll(const lua::Type&, void*) const {}

}  // namespace client
