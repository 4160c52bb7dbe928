#pragma once
#include "client/core/lua/machine.h"
#include "client/core/lua/signature.h"

namespace engine {
class Routine;
}

// Functions and routines that cross between the rules and the client.
namespace client::lua {

// Pushes a kept Lua value; nil when another Lua state keeps it.
void pushHandle(lua_State* L, const Handle& handle);
Handle keepAt(lua_State* L, int index);

void pushCallback(lua_State* L, const Type& type, const void* callback);
void readCallback(lua_State* L, int index, const Type& type, void* to);

void pushRoutine(lua_State* L, const engine::Routine& routine);
void readRoutine(lua_State* L, int index, engine::Routine& to);

}  // namespace client::lua
