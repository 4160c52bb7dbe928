/*
 * Instantiates the manager's base templates here; the visibility switch accepts its value but
 * changes nothing that is drawn.
 */
#include "client/world/map/map_vt_terrain_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void MapVTTerrainManager::SetWholeWorldTerrainVisible(bool visible) {
  LUA_METHOD(SetWholeWorldTerrainVisible, visible);
}

}  // namespace client

template class client::ManagerBase<client::MapVTTerrainManager>;
template class client::ModuleManager<client::MapVTTerrainManager>;
