/*
 * Registers LayerDefine, which holds only data, and exposes it to Lua.
 */
#include "client/world/map/toolkit/layer_define.h"

namespace client {

LUA_EXPOSE(LayerDefine);
REGISTER_TYPE(LayerDefine);

}  // namespace client
