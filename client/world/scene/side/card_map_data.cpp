/*
 * Makes the stored card battlefield record known to Lua and to the type registry.
 */
#include "client/world/scene/side/card_map_data.h"

#include "client/core/object.h"

namespace client {

LUA_EXPOSE(CardMapData);
REGISTER_TYPE(CardMapData);

}  // namespace client
