#pragma once
#include <lua.hpp>

#include "client/core/lua/directory.h"

// What classes, objects and value types have in common in Lua's hands: their members by name. For the sources that
// show them.
namespace client::lua {

// Empty for anything but a text.
std::string textAt(lua_State* L, int index);
std::string placeName(lua_State* L,
                      Class& cls);  // "Tower.height", where Lua asks for the key on its stack

void setFunction(lua_State* L, const char* name, lua_CFunction function);
// With an upvalue, which the function gets by `upvalue`.
void pushFunction(lua_State* L, lua_CFunction function, const void* upvalue);
template <class T>
T& upvalue(lua_State* L) {
  return *static_cast<T*>(lua_touserdata(L, lua_upvalueindex(1)));
}
// The light userdata that a table's metatable has by this key; null for anything else.
void* markAt(lua_State* L, int index, const void* key);

// The form of a method that takes the arguments on the stack.
const Method& choose(lua_State* L, const std::vector<Method*>& methods);
// Functions are pushed ready to call, all else as the member itself.
void pushMember(lua_State* L, const Member& member);
void setMember(lua_State* L, const std::string& name, const Member& member);
int readMember(lua_State* L, const Member& member, engine::Object* self);
int writeMember(lua_State* L, const Member& member, engine::Object* self);

// Lets a new state hold objects.
void openObjects(lua_State* L);
// Throws when there stands none of this class.
engine::Object& selfAt(lua_State* L, int index, Class& cls);

}  // namespace client::lua
