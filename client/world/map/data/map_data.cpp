/*
 * Makes the two map records known to Lua and to the type registry.
 */
#include "client/world/map/data/map_data.h"

namespace client {

LUA_EXPOSE(MapData);
REGISTER_TYPE(MapData);
LUA_EXPOSE(MapQuadTreeIndexConfig);
REGISTER_TYPE(MapQuadTreeIndexConfig);

}  // namespace client
