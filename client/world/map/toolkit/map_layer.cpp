/*
 * Registers MapLayer and LayerDefine, which hold only data, for Lua too.
 */
#include "client/world/map/toolkit/map_layer.h"

namespace client {

LUA_EXPOSE(MapLayer);
LUA_EXPOSE(LayerDefine);
REGISTER_TYPE(MapLayer);
REGISTER_TYPE(LayerDefine);

}  // namespace client
