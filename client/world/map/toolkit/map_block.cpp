/*
 * Registers MapBlock, which holds only data, and exposes it to Lua.
 */
#include "client/world/map/toolkit/map_block.h"

namespace client {

LUA_EXPOSE(MapBlock);
REGISTER_TYPE(MapBlock);

}  // namespace client
