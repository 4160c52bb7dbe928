#include "client/world/map/blocks/map_manager.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/manager_bodies.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

bool MapManager::IsPosInBlock(engine::Vec2 worldPos) const {
  LUA_METHOD(IsPosInBlock, worldPos);
  return MapConfigManager::Instance()->IsBlock(GameUtility::GetTileId(worldPos));
}

}  // namespace client

template class client::ManagerBase<client::MapManager>;
template class client::ModuleManager<client::MapManager>;
