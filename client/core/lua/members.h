#pragma once
#include <lua.hpp>

#include "client/core/lua/directory.h"

// The members of classes, objects and value types, which Lua finds by name. For the sources that
// show these to Lua.
namespace client::lua {

// The text at an index of the stack; empty for anything but a text.
std::string textAt(lua_State* L, int index);
// The name of the member that Lua asks for, such as "Tower.height".
std::string placeName(lua_State* L, Class& cls);

void setFunction(lua_State* L, const char* name, lua_CFunction function);
// Pushes a function with an upvalue, which the function reads by `upvalue`.
void pushFunction(lua_State* L, lua_CFunction function, const void* upvalue);
template <class T>
T& upvalue(lua_State* L) {
  return *static_cast<T*>(lua_touserdata(L, lua_upvalueindex(1)));
}
// The light userdata that a table's metatable has by this key; null for anything else.
void* markAt(lua_State* L, int index, const void* key);

// Chooses the overload that takes the arguments on the stack.
const Method& choose(lua_State* L, const std::vector<Method*>& methods);
// Pushes a member. Functions are pushed ready to call, everything else as the Member itself.
void pushMember(lua_State* L, const Member& member);
void setMember(lua_State* L, const std::string& name, const Member& member);
int readMember(lua_State* L, const Member& member, engine::Object* self);
int writeMember(lua_State* L, const Member& member, engine::Object* self);

// Prepares a new Lua state for the client's objects.
void openObjects(lua_State* L);
// The object at an index of the stack. Throws when that is none of this class.
engine::Object& selfAt(lua_State* L, int index, Class& cls);

}  // namespace client::lua
