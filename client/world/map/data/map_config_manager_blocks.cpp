/*
 * Hands out the data of single blocks in two ways. Block records are shared and counted: they stay
 * in mapConfigs_ until the last holder releases them. Trees and actor tables can also be lent, in
 * which case a numbered loan in lent_ holds the asset until its callback has run. The rest answers
 * which base tree a block shares and how urgent an empty place is.
 */
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/log.h"

namespace client {
namespace {

constexpr int defaultPriority = 3;
constexpr int wholeCopy = 1000;  // from this number on, the index names a tree to copy

}  // namespace

Ref<MapConfigData> MapConfigManager::LoadMapConfig(
    int id, const Delegate<void(Ref<MapConfigData>)>& callBack) {
  LUA_METHOD(LoadMapConfig, id, callBack);
  // Blocks are numbered from 0, so 4 by 4 of them allow 0 to 15. Only the big world is checked,
  // because a small world's id is its own number and would fall outside its grid of one.
  bool isOutside = id < 0 || static_cast<float>(id) >= MapCellCount.x * MapCellCount.y;
  if (CurWorldMode == WorldEnum::BigWorld && isOutside) {
    Logger::LogWarning("Border map ignore" + std::to_string(id));
    return none;
  }
  Ref<MapConfigData>& known = mapConfigs_[id];
  if (!known) known = New<MapConfigData>();
  // Take may call back at once, and a callback that releases the block erases its entry. This
  // reference of our own keeps the record alive, where known would dangle.
  Ref<MapConfigData> map = known;
  map->Id = id;
  map->Take(AssetPrefix(), callBack);
  return map;
}

void MapConfigManager::ReleaseMapConfig(int id) {
  LUA_METHOD(ReleaseMapConfig, id);
  auto found = mapConfigs_.find(id);
  if (found == mapConfigs_.end() || !found->second->GiveBack()) return;
  // Keeps the record alive after the erase. The entry goes first, so a request made from now on
  // gets a fresh record instead of the one being destroyed.
  Ref<MapConfigData> map = found->second;
  mapConfigs_.erase(found);
  map->Destroy();
  Logger::LogWarning("Release Map:" + std::to_string(id));
}

// Loads nothing. A block that nobody holds gives none silently, while a held one whose asset isn't
// active gives none and an error in the log.
Ref<MapData> MapConfigManager::GetMapData(int id) const {
  LUA_METHOD(GetMapData, id);
  auto found = mapConfigs_.find(id);
  if (found == mapConfigs_.end()) return none;
  const MapConfigData& map = *found->second;
  if (map.MapDataAR && map.MapDataAR->IsAcitive()) return map.Data;
  Logger::LogError("MapConfigManager.GetMapData failed id:" + std::to_string(id));
  return none;
}

// Uses the tree of a held block, for which callBack runs before this returns. Otherwise the tree
// is borrowed through LoadMapQuadTree, and the block's count of holders isn't touched.
void MapConfigManager::GetMapQuadTree(int id, const Delegate<void(Ref<MapQuadTree>)>& callBack) {
  LUA_METHOD(GetMapQuadTree, id, callBack);
  auto found = mapConfigs_.find(id);
  if (found == mapConfigs_.end() || !found->second->QuadTree) {
    LoadMapQuadTree(id, callBack);
    return;
  }
  // Holds the record during the call, in which the block may be released.
  Ref<MapConfigData> map = found->second;
  if (map->MapQuadTreeAR->IsAcitive()) {
    callBack(map->QuadTree);
    return;
  }
  Logger::LogError("MapConfigManager.GetMapQuadTree failed id:" + std::to_string(id));
  callBack(none);
}

// Lends an asset until it is taken back. A castle asks for hundreds of tables. In the row of
// models, of which a few come in each frame, they would hold up the others for seconds.
template <class T>
void MapConfigManager::Lend(const std::string& path,
                            std::function<void(int loan, const Ref<T>& asset)> arrived) {
  // Each loan gets a new number, so two requests for the same asset are held and taken back
  // separately. Entries of a std::map also stay in place while others come and go.
  int loan = ++lastLoan_;
  lent_[loan].LoadUnpaced("Asset/" + path, this, [=](const Ref<T>& asset) {
    arrived(loan, asset);
    return true;
  });
}

void MapConfigManager::TakeBack(int loan) {
  LUA_METHOD(TakeBack, loan);
  // A loan that Destroy has already cleared is simply not found.
  lent_.erase(loan);
}

void MapConfigManager::LoadMapQuadTree(int id, const Delegate<void(Ref<MapQuadTree>)>& callBack) {
  LUA_METHOD(LoadMapQuadTree, id, callBack);
  Lend<MapQuadTree>("MapQuadTree" + std::to_string(id), [=, this](int loan, auto& tree) {
    // The tree is held only by its loan, so callBack has to be done before the loan is taken back.
    engine::guarded("map tree", [&] { callBack(tree); });
    TakeBack(loan);
  });
}

void MapConfigManager::GetMapActorBlock(int id,
                                        const Delegate<void(Ref<MapActorBlock>)>& callBack) {
  LUA_METHOD(GetMapActorBlock, id, callBack);
  LoadMapActorBlock(id, callBack);
}

void MapConfigManager::LoadMapActorBlock(int id,
                                         const Delegate<void(Ref<MapActorBlock>)>& callBack) {
  LUA_METHOD(LoadMapActorBlock, id, callBack);
  Lend<MapActorBlock>("MapActorBlock" + std::to_string(id), [=, this](int loan, auto& table) {
    // Both paths below end here, so the loan is taken back whether or not the table exists.
    Delegate<void()> deliver(this, [=, this] {
      engine::guarded("actor blocks", [&] { callBack(table); });
      TakeBack(loan);
    });
    if (!table) {
      deliver();
      return;
    }
    // The table is built on a worker thread and delivered on the main one, because lent_ has no
    // lock. The loan stays open in between and holds the asset.
    Loom::RunAsync([=] {
      table.evenIfGone()->InitialRunTimeData();
      Loom::QueueOnMainThread(deliver);
    });
  });
}

bool MapConfigManager::CheckIsDependentBaseQuadTree(int id,
                                                    Out<Ref<MapQuadTree>> baseMapQuadTree) const {
  LUA_METHOD(CheckIsDependentBaseQuadTree, id, baseMapQuadTree);
  baseMapQuadTree = none;
  // Until the index has arrived, and for blocks beyond its end, the answer is false with no tree.
  if (!quadTreeIndex_ || id < 0) return false;
  const std::vector<int>& index = quadTreeIndex_->IndexConfig;
  if (static_cast<size_t>(id) >= index.size()) return false;
  int value = index[static_cast<size_t>(id)];
  // An entry of 1005 means a plain copy of base tree 5. A smaller one such as 7 goes through
  // GetMapRelativeMap to find the tree, and the block isn't a mere copy. The tree can be none even
  // when the result is true, if it hasn't been loaded.
  if (value >= wholeCopy) {
    baseMapQuadTree = GetBaseMapQuadTree(value - wholeCopy);
    return true;
  }
  baseMapQuadTree = GetBaseMapQuadTree(GameUtility::GetMapRelativeMap(value));
  return false;
}

Ref<MapQuadTree> MapConfigManager::GetBaseMapQuadTree(int id) const {
  LUA_METHOD(GetBaseMapQuadTree, id);
  auto found = baseQuadTrees_.find(id);
  return found == baseQuadTrees_.end() ? none : found->second;
}

int MapConfigManager::GetEmptyActorLoadPriority(int64_t id) const {
  LUA_METHOD(GetEmptyActorLoadPriority, id);
  auto found = emptyActorPriorities_.find(id);
  return found == emptyActorPriorities_.end() ? defaultPriority : found->second;
}

}  // namespace client
