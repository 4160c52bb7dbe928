#include "client/core/game_utility/game_utility.h"
#include "client/world/map/blocks/map_manager.h"

namespace client {

void MapManager::SetActorBlockFlag(int tileId, float radius, bool flag) {
  LUA_METHOD(SetActorBlockFlag, tileId, radius, flag);
  std::vector<int> tiles;
  float tile = MapConfigManager::Instance()->LogicSize;
  if (radius / tile >= 2) GameUtility::GetTileIds(tileId, radius, tiles);
  if (std::ranges::find(tiles, tileId) == tiles.end()) tiles.push_back(tileId);
  for (int one : tiles) waitSetBlockDic_[one] = {one, radius, flag};  // the latest wish counts
}

bool MapManager::IsTileOccupied(int tileId) const {
  LUA_METHOD(IsTileOccupied, tileId);
  return actorBlockFlags_.contains(tileId);
}

void MapManager::DelayProcessActorBlock() {
  LUA_METHOD(DelayProcessActorBlock);
  int left = GameDefine::ProcessActorBlockCount;
  for (const auto& [tile, request] : waitSetBlockDic_) {
    if (left-- == 0) return;
    waitSetBlockDic_.erase(tile);
    InnerSetActorBlock(tile, request.Radius, request.IsBlock);
  }
}

// A tile that is left frees all that has given way to it, however small the radius is that
// is told then.
void MapManager::InnerSetActorBlock(int tileId, float radius, bool flag) {
  LUA_METHOD(InnerSetActorBlock, tileId, radius, flag);
  if (flag) {
    actorBlockHolder_.insert(tileId);
    // A radius of less than a tile would reach no block at all.
    float reach = std::max(radius, MapConfigManager::Instance()->LogicSize);
    for (int map : GameUtility::CalTileIdToMapIds(tileId, reach)) {
      MapConfigManager::Instance()->GetMapActorBlock(
          map, {this, [this, map, tileId](const Ref<MapActorBlock>& table) {
                  ApplyActorBlock(map, tileId, table);
                }});
    }
    return;
  }
  if (actorBlockHolder_.erase(tileId) == 0) return;
  std::vector<int> free;
  for (auto& [tile, holders] : actorBlockFlags_) {
    if (holders.erase(tileId) > 0 && holders.empty()) free.push_back(tile);
  }
  for (int tile : free) {
    actorBlockFlags_.erase(tile);
    for (const auto& [id, map] : maps_.alive) {  // scenery may stand a little beside its block
      if (map.render->IsResReady()) map.render->CheckDismissMapActors(tile, false);
    }
  }
}

// Has scenery give way to a tile that is held. When the table has come, nobody may hold the
// tile any more.
void MapManager::ApplyActorBlock(int mapId, int tileId, const Ref<MapActorBlock>& table) {
  LUA_METHOD(ApplyActorBlock, mapId, tileId, table);
  if (!table || !actorBlockHolder_.contains(tileId)) return;
  auto found = table->ActorBlocksDic.find(tileId);
  if (found == table->ActorBlocksDic.end()) return;
  for (int tile : std::vector(found->second)) {
    actorBlockFlags_[tile].insert(tileId);
    Ref<RBigWorldMap> map = maps_.FindView(mapId);
    if (map && map->IsResReady()) map->CheckDismissMapActors(tile, true);
  }
}

}  // namespace client
