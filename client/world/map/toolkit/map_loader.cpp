/*
 * Registers the component and gives Lua rules an otherwise empty LoadMap to replace.
 */
#include "client/world/map/toolkit/map_loader.h"

#include "engine/base/record.h"

namespace client {

void MapLoader::LoadMap() { LUA_METHOD(LoadMap); }

REGISTER_TYPE(MapLoader);

}  // namespace client
