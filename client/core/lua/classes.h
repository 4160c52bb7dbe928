#pragma once
#include <lua.hpp>

#include "client/core/lua/lua.h"

// The classes that Lua sees below the global `Client`, and the client's objects in Lua's hands.
namespace client::lua {

struct Box;

// Sets up the global `Client` in a new Lua state.
void openClasses(lua_State* L);

void pushClass(lua_State* L, Class& cls);
// The class that a class table stands for; null for anything else.
Class* classAt(lua_State* L, int index);

void pushObject(lua_State* L, engine::Object* object);
// The client object at an index of the stack; null for anything else.
Box* boxAt(lua_State* L, int index);

// The metatable of a value type's tables, such as those of Vec3; and the type that a table has by
// its metatable.
void pushValueMetatable(lua_State* L, Class& cls);
const Type* valueTypeAt(lua_State* L, int index);
// What is wrong with a value for a record with other fields, as a Vec3 for a Vec2; empty when nothing
// is.
std::string faultOfRecord(lua_State* L, int index, const Type& type);

// Containers that Lua shares with the client (live.h): functions in their metatable, and the
// content of a new one from a table.
void setLiveFunctions(lua_State* L, const engine::Object& object);
bool fillLive(lua_State* L, int index, engine::Object& object);

// Where the arguments of a call from Lua begin on the stack.
int firstArgument(const Method& method);
// Calls a method. With `ownBody` that is the client's body, even if Lua has replaced the method.
int runMethod(lua_State* L, const Method& method, int first, bool ownBody = false);

// The function `Client.Replace`, by which Lua replaces a method.
int replace(lua_State* L);
// Gives a method its own body back, for the objects of one class or of all.
void dropReplacement(Method& method, const Class* cls = nullptr);

}  // namespace client::lua
