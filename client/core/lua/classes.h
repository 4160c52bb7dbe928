#pragma once
#include <lua.hpp>

#include "client/core/lua/lua.h"

// What Lua sees below the global `Client`, and the client's objects in Lua's hands.
namespace client::lua {

struct Box;

// Sets up `Client` in a new state.
void openClasses(lua_State* L);

void pushClass(lua_State* L, Class& cls);
// The class that a class table stands for; null for anything else.
Class* classAt(lua_State* L, int index);

void pushObject(lua_State* L, engine::Object* object);
// Null for anything but a client object.
Box* boxAt(lua_State* L, int index);

// The metatable of a value type's tables, such as Vec3; and the type that a table has by it.
void pushValueMetatable(lua_State* L, Class& cls);
const Type* valueTypeAt(lua_State* L, int index);

// The shared containers (live.h): their functions in a metatable, and a new one's content from a table.
void setLiveFunctions(lua_State* L, const engine::Object& object);
bool fillLive(lua_State* L, int index, engine::Object& object);

// Where the arguments of a call from Lua begin on its stack.
int firstArgument(const Method& method);
// Calls the method, or its own body although it is replaced.
int runMethod(lua_State* L, const Method& method, int first, bool ownBody = false);

// `Client.Replace`.
int replace(lua_State* L);
// Takes a replacement away: that of one class, or all.
void dropReplacement(Method& method, const Class* cls = nullptr);

}  // namespace client::lua
