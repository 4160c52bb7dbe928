#include "client/world/map/map_tree_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void MapTreeManager::CloseAllUnused() { LUA_METHOD(CloseAllUnused); }

}  // namespace client

template class client::ManagerBase<client::MapTreeManager>;
template class client::ModuleManager<client::MapTreeManager>;
