#pragma once
#include <lua.hpp>

#include "client/core/lua/value.h"

// Values on Lua's stack. Indices are absolute.
namespace client::lua {

void push(lua_State* L, const Type& type, const void* value);
void pushValue(lua_State* L, const client::Value& value);

// Reads a value from the stack into a variable that holds the neutral value or a default, which nil
// leaves as it is. Throws WrongKind.
void read(lua_State* L, int index, const Type& type, void* to);
client::Value readValue(lua_State* L, int index);
// Reads a value from the stack into a variable in use: nil makes it neutral.
void assign(lua_State* L, int index, const Type& type, void* to);

// The length of a list: the table's field `n` when that is an integer, else Lua's own length.
lua_Integer lengthAt(lua_State* L, int index);

// Completes a colour of which the rules have given no alpha. Does nothing to other records.
void makeOpaque(const Type& type, void* record);

// How well a Lua value fits a parameter, for the choice among overloads. A whole number does well
// for a float, too.
enum class Fit { No, Convertible, PartOfFields, Whole, Exact };
Fit fit(lua_State* L, int index, const Type& type);

// What stands at an index of the stack, for error texts: "a table", "an integer", "a NetManager".
std::string kindAt(lua_State* L, int index);
[[noreturn]] void mismatch(lua_State* L, int index, const char* wanted);
// Whether a table can become the object that a parameter takes. Not when the parameter only watches
// the object, since nobody would keep it.
bool isFromTable(const Type& type);

// Pushes the arguments of a call from C++, and answers their number.
int pushArguments(lua_State* L, const Signature& signature, Words arguments);
// Reads the results of a Lua function, which stand from `base` to the top.
void takeResults(lua_State* L, int base, const Signature& signature, Words arguments, void* result);

}  // namespace client::lua
