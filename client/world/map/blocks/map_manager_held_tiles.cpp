#include <set>

#include "client/core/game_utility/game_utility.h"
#include "client/world/map/blocks/map_manager.h"

namespace client {
namespace {

// All tiles whose scenery gives way to one of the holders.
std::set<int> TilesOf(const std::unordered_set<int>& holders, const MapActorBlock& table) {
  std::set<int> tiles;
  for (int holder : holders) {
    auto found = table.ActorBlocksDic.find(holder);
    if (found != table.ActorBlocksDic.end()) {
      tiles.insert(found->second.begin(), found->second.end());
    }
  }
  return tiles;
}

}  // namespace

void MapManager::SetActorBlockFlag(int tileId, float radius, bool flag) {
  LUA_METHOD(SetActorBlockFlag, tileId, radius, flag);
  std::vector<int> tiles;
  float tile = MapConfigManager::Instance()->LogicSize();
  if (radius / tile >= 2) GameUtility::GetTileIds(tileId, radius, tiles);
  if (std::ranges::find(tiles, tileId) == tiles.end()) tiles.push_back(tileId);
  for (int one : tiles) {
    SetBlockInfo* waiting = waitSetBlockDic_.find(one);
    bool isHeld = waiting ? waiting->IsBlock : actorBlockHolder_.contains(one);
    if (isHeld == flag) continue;
    if (waiting) {
      waitSetBlockDic_.erase(one);
    } else {
      waitSetBlockDic_[one] = {one, radius, flag};
    }
  }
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

void MapManager::InnerSetActorBlock(int tileId, float radius, bool flag) {
  LUA_METHOD(InnerSetActorBlock, tileId, radius, flag);
  bool isNew = flag ? actorBlockHolder_.insert(tileId).second : actorBlockHolder_.erase(tileId) > 0;
  if (!isNew) return;
  // Less than a tile would reach no block at all.
  float reach = std::max(radius, MapConfigManager::Instance()->LogicSize());
  for (int map : GameUtility::CalTileIdToMapIds(tileId, reach)) {
    MapConfigManager::Instance()->GetMapActorBlock(
        map, {this, [this, map, tileId](const Ref<MapActorBlock>& table) {
                ApplyActorBlock(map, tileId, table);
              }});
  }
}

// By then the tile may have changed hands again: what counts is whether it is held now, also by a neighbour.
void MapManager::ApplyActorBlock(int mapId, int tileId, const Ref<MapActorBlock>& table) {
  LUA_METHOD(ApplyActorBlock, mapId, tileId, table);
  if (!table) return;
  auto found = table->ActorBlocksDic.find(tileId);
  if (found == table->ActorBlocksDic.end()) return;
  const std::set<int> held = TilesOf(actorBlockHolder_, *table);
  for (int tile : std::vector(found->second)) {
    bool isHeld = held.contains(tile);
    if (isHeld) {
      actorBlockFlags_.insert(tile);
    } else {
      actorBlockFlags_.erase(tile);
    }
    Ref<RBigWorldMap> map = maps_.FindView(mapId);
    if (map && map->IsResReady()) map->CheckDismissMapActors(tile, isHeld);
  }
}

}  // namespace client
