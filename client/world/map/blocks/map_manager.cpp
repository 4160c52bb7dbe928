#include "client/world/map/blocks/map_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

bool MapManager::IsPosInBlock(engine::Vec2 worldPos) const {
  LUA_METHOD(IsPosInBlock, worldPos);
  return false;
}

}  // namespace client

template class client::ManagerBase<client::MapManager>;
template class client::ModuleManager<client::MapManager>;
