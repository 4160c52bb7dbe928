#pragma once

struct lua_State;

namespace client::lua {

// Opens the native module "rapidjson" and leaves its table on the stack:
//   encode(value)  value to JSON text. A table with keys 1 to n is an array, any other an object.
//   decode(text)   JSON text to value. Arrays come marked, so that empty ones stay arrays.
//   null           JSON's null, which can stand in a table.
//   array(t)       marks t as an array and returns it.
int openJsonModule(lua_State* L);

}  // namespace client::lua
