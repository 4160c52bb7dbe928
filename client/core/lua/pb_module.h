#pragma once

struct lua_State;

namespace client::lua {

// Opens the native module "pb" (protocol buffers) and leaves its table on the stack:
//   load(bytes)          learns the message types of a compiled descriptor set. What it imports
//                        must stand in it or have been loaded before.
//   encode(type, table)  table to bytes; the type by its full name.
//   decode(type, bytes)  bytes to table. Missing scalars read as their defaults, missing messages
//                        and the members of a oneof that aren't set as nil.
int openPbModule(lua_State* L);

}  // namespace client::lua
