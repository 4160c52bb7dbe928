/*
 * Keeps the blocks of ground around the camera loaded and answers where building is barred. Camera
 * changes go through UpdateViewMap to TryLoadMaps, which gathers the needed ids in wanted_, has
 * LoadMap make a logic object and a view for the missing ones and unloads the rest;
 * ProcessPriority then ranks them by distance. WillMoveTo loads the goal the same way, but keeps
 * the old blocks and calls back once the new ones are there. Tick watches for the moment when all
 * loaded ground is settled and tells the scene.
 */
#include "client/world/map/blocks/map_manager.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

using engine::toInt;
using engine::Vec2;

namespace {

constexpr int mapsReady = 1;  // tells the scene that all blocks in view have their ground
// Lifts the mark slightly off height 0, so that it doesn't lie in one plane with flat ground
// there.
constexpr float highTowerHeight = 0.01f;

}  // namespace

void MapManager::Start() {
  LUA_METHOD(Start);
  isStarted_ = true;
  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::CameraPreviewChange, {this, &MapManager::UpdateViewMap});
  events->AddListener(EEventType::LodChange, {this, &MapManager::OnLodChange});
  events->AddListener(EEventType::CamDiveEvent, {this, &MapManager::OnDiveLod});
  // The list is emptied before it is replayed, so places told before the start are handled once,
  // even if a call adds to it.
  for (const auto& [name, place] : std::exchange(toldEarly_, {})) SetManualEmptyActor(name, place);
  ShowHighTower();  // the rules may have asked for blocked ground before
}

void MapManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  MapVTTerrainManager::Instance()->Tick(deltaTime);
  if (!recordMapLoadComplete_) CheckReady();
  lastProcessEmptyEventTime_ += deltaTime;
  if (lastProcessEmptyEventTime_ >= GameDefine::ProcessEmtpyEventDelay) {
    // Set to zero instead of reduced by the delay: after a long frame the queue is still processed
    // once, not several times in a row.
    lastProcessEmptyEventTime_ = 0;
    ProcessEmptyPriorityQueue();
  }
  DelayProcessActorBlock();
}

void MapManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  for (const auto& [id, map] : maps_.alive) map.render->ProcessSeenLod();
}

void MapManager::CheckReady() {
  LUA_METHOD(CheckReady);
  for (const auto& [id, map] : maps_.alive) {
    // One unsettled block is enough to put the message off; Tick asks again next time.
    if (!map.render->IsSettled()) return;
  }
  // Without any block the loop above finds nothing unsettled, but there is no ground to announce
  // either.
  if (maps_.alive.empty()) return;
  // Set before the message goes out. If its receiver has blocks loaded, TryLoadMaps clears the
  // flag again, and that must last.
  recordMapLoadComplete_ = true;
  BigWorldManager::Instance()->SendMsgToSceneMgr(mapsReady, {true});
}

void MapManager::Destroy() {
  LUA_METHOD(Destroy);
  for (const auto& [id, map] : maps_.alive) UnLoadMap(id);
  maps_.Destroy();
  heighTowerBlock_.TakeOff();
  Vorn::Rendering::KBigWorldLandBakeRenderFeature::Clear();
}

// The rules hear last which places have gone with the world: what they answer is for the next one.
void MapManager::OnDestroy() {
  LUA_METHOD(OnDestroy);
  ModuleManager::OnDestroy();
  Args gone;
  for (const auto& [priority, queue] : std::exchange(emptyPriorityDic_, {})) {
    for (const auto& [name, place] : *queue->EmptyDeleteEventDic) gone.push_back(place);
  }
  if (gone.empty()) return;
  TellRules(LuaEventKey::EmptyActorDeletes, gone);
}

// Blocks of the map

Ref<LMap> MapManager::LoadMap(int id, bool isIgnoreVTTerrain) {
  LUA_METHOD(LoadMap, id, isIgnoreVTTerrain);
  if (id < 0) {
    Logger::LogError("MapManager.LoadMap failed mapId:" + std::to_string(id));
    return none;
  }
  // A loaded block is returned as it is, so isIgnoreVTTerrain matters just for the first load.
  if (Ref<LMap> loaded = maps_.Find(id)) return loaded;
  Ref<LMap> logic;
  maps_.logicPool->Spwan(logic);
  logic->ID(id);
  logic->Start();
  // The block gets its id and place before a view is attached, so the view starts with both known.
  logic->SetCurPosition(GameUtility::GetMapCenter(id), false);
  Ref<RBigWorldMap> render;
  maps_.renderPool->Spwan(0, render);
  render->LogicActor(logic);
  render->IsIgnoreVTTerrain = isIgnoreVTTerrain;
  // The list of places belongs to the id, not to the view. It stays here when the block is
  // unloaded, and the next view of the same id shares it again.
  Ref<RMap::EmptyActors>& places = manualActorsByMap_[id];
  if (!places) places = New<RMap::EmptyActors>();
  render->ManualEmptyActor = places;
  // Added before the view starts, so that a lookup during the start finds this block and doesn't
  // make a second one.
  maps_.Add(id, logic, render);
  render->Start();
  Ref<MapVTTerrainManager> pages = MapVTTerrainManager::Instance();
  pages->LoadMapVTTable(id);
  // A new table doesn't know the current level of detail yet. Before there is a level, this is
  // left to OnLodChange.
  if (auto band = LodManager::Instance()->GetCurLod()) pages->UpdateLodVTTables(band->Id);
  render->ShowBlockMesh(isShowBlockMesh_);
  return logic;
}

void MapManager::UnLoadMap(int id) {
  LUA_METHOD(UnLoadMap, id);
  maps_.Delete(id);
  MapVTTerrainManager::Instance()->DestroyVTTable(id);
}

OrderedMap<int, Ref<RBigWorldMap>> MapManager::GetAllRenderMaps() const {
  LUA_METHOD(GetAllRenderMaps);
  OrderedMap<int, Ref<RBigWorldMap>> views;
  for (const auto& [id, map] : maps_.alive) views[id] = map.render;
  return views;
}

void MapManager::SetSmallWorld(int mapId) {
  LUA_METHOD(SetSmallWorld, mapId);
  _curWorldMode = WorldEnum::SmallWorld;
  smallWorldMapId_ = mapId;
}
void MapManager::SetBigWorldMode() {
  LUA_METHOD(SetBigWorldMode);
  _curWorldMode = WorldEnum::BigWorld;
}

// Blocks in view

// The size of a view, but at least half a block on each axis.
Vec2 MapManager::CheckViewPort(Vec2 size) const {
  LUA_METHOD(CheckViewPort, size);
  // With blocks of 600 by 600 the least is 300 by 300, so a view of 200 by 900 becomes 300 by 900.
  Vec2 least = MapConfigManager::Instance()->MapSize / 2;
  return {std::max(size.x, least.x), std::max(size.y, least.y)};
}

void MapManager::UpdateViewMap(const Ref<IMessage>& message) {
  LUA_METHOD(UpdateViewMap, message);
  ViewPort view = CameraManager::Instance()->GetPreviewPort();
  view.Size = CheckViewPort(view.Size);
  if (TryLoadMaps(view, true, false, false)) ProcessPriority();
}

bool MapManager::TryLoadMaps(ViewPort viewPort, bool isUnloadImmediately, bool isIgnoreVTTerrain,
                             bool isPreivew) {
  LUA_METHOD(TryLoadMaps, viewPort, isUnloadImmediately, isIgnoreVTTerrain, isPreivew);
  bool isBigWorld = _curWorldMode == WorldEnum::BigWorld;
  int focus = isBigWorld ? GameUtility::CalMapId(viewPort.Center) : smallWorldMapId_;
  // A centre outside the world changes nothing: the blocks loaded so far stay, and the caller
  // learns that there was no load.
  if (focus < 0) return false;
  Ref<MapVTTerrainManager> pages = MapVTTerrainManager::Instance();
  pages->SetWholeWorldTerrainVisible(true);
  // Makes CheckReady tell the scene anew, even if all the blocks were there already.
  recordMapLoadComplete_ = false;
  sortDistanceList_.clear();
  // The focus is wanted in either mode; in the small world it stays the single one.
  wanted_ = {focus};
  LoadMap(focus, isIgnoreVTTerrain);
  if (isBigWorld) {
    int first = 0, last = 0, firstOfLastRow = 0, lastOfFirstRow = 0;
    GameUtility::CalRectOverLapMapIds(viewPort, first, last, firstOfLastRow, lastOfFirstRow);
    // At least 1, since a shift that doesn't grow would keep the loop below from ending.
    int row = std::max(1, toInt(MapConfigManager::Instance()->MapCellCount.x));
    // Walks down the view row by row. With 10 blocks in a row, first 23, lastOfFirstRow 25 and
    // firstOfLastRow 43, it loads 23 to 25, 33 to 35 and 43 to 45.
    for (int shift = 0; first + shift <= firstOfLastRow; shift += row) {
      LoadRow(first + shift, lastOfFirstRow + shift, viewPort.Center, isIgnoreVTTerrain);
    }
  }
  // A preview adds its blocks to the loaded ones: nothing is unloaded, and the pages in view stay
  // as they are.
  if (isPreivew) return true;
  bool isAwaited = false;  // a move that is to come waits for blocks out of view
  for (const auto& [id, map] : maps_.alive) isAwaited |= !map.render->OnMapLoadedListener.empty();
  if (isUnloadImmediately && !isAwaited) {
    // Who hears that a block goes may ask for others, which stay, too.
    std::set<int> wanted = wanted_;
    std::vector<int> loaded;
    // Gathers the ids in reverse, so the block that comes last in alive is the first to go.
    for (const auto& [id, map] : maps_.alive) loaded.insert(loaded.begin(), id);
    for (int id : loaded) {
      if (!wanted.contains(id) && !wanted_.contains(id)) UnLoadMap(id);
    }
  }
  UpdateVTTerrainView();
  return true;
}

void MapManager::UpdateVTTerrainView() {
  LUA_METHOD(UpdateVTTerrainView);
  MapVTTerrainManager::Instance()->UpdateMapsViewVTTables(false);
}
void MapManager::UpdateVTTerrainLod(int lodId) {
  LUA_METHOD(UpdateVTTerrainLod, lodId);
  MapVTTerrainManager::Instance()->UpdateLodVTTables(lodId);
}

void MapManager::LoadRow(int first, int last, Vec2 viewCenter, bool isIgnoreVTTerrain) {
  LUA_METHOD(LoadRow, first, last, viewCenter, isIgnoreVTTerrain);
  int maxId = MapConfigManager::Instance()->ClientMapMaxId();
  // A view can reach past the world's edge, so the row is cut to ids that exist.
  for (int id = std::max(first, 0); id <= std::min(last, maxId); ++id) {
    LoadMap(id, isIgnoreVTTerrain);
    Ref<RBigWorldMap> map = maps_.FindView(id);
    // The view is looked up anew, as loading may have had effects that removed it; such a block
    // isn't wanted.
    if (!map) continue;
    wanted_.insert(id);
    float distance = engine::distance(GameUtility::GetMapCenter2D(id), viewCenter);
    map->ViewCenterDistance = distance;
    auto isFarther = [&](int other) {
      Ref<RBigWorldMap> nearer = maps_.FindView(other);
      // A block that has gone counts as farther, so it never holds a living one back.
      return !nearer || nearer->ViewCenterDistance >= distance;
    };
    // Keeps the list sorted, nearest first: with blocks at 100 and 300 listed, one at 200 goes in
    // before the second.
    sortDistanceList_.insert(std::ranges::find_if(sortDistanceList_, isFarther), id);
  }
}

void MapManager::ProcessPriority() {
  LUA_METHOD(ProcessPriority);
  float count = static_cast<float>(sortDistanceList_.size()), place = 0;
  for (int id : sortDistanceList_) {
    // The nearest gets 0 and the others rise towards 1: four blocks get 0, 0.25, 0.5 and 0.75. The
    // division is within the loop, so an empty list doesn't divide by zero.
    if (Ref<RBigWorldMap> map = maps_.FindView(id)) map->LoadPriority = place / count;
    ++place;
  }
}

void MapManager::WillMoveTo(Vec2 position, const Delegate<void()>& callBack) {
  LUA_METHOD(WillMoveTo, position, callBack);
  ViewPort view = CameraManager::Instance()->GetPreviewPort();
  view.Size = CheckViewPort(view.Size);
  view.Center = position;
  Ref<MapVTTerrainManager> pages = MapVTTerrainManager::Instance();
  // Forced until the last awaited block arrives, where the delegate below takes it back.
  if (pages->IsActive()) pages->ForceValidate(true);
  // The first false keeps the blocks around the old place, which is in view until the move. If
  // there is no block at the goal, the forced state ends at once and callBack isn't called.
  if (!TryLoadMaps(view, false, true, false)) return pages->ForceValidate(false);
  // A copy, because a call back during the loop below may load other blocks and so change wanted_.
  std::set<int> wanted = wanted_;
  // One count shared by the handlers of all the blocks. It is at least 1, since the focus is
  // wanted. With three blocks it goes 3, 2, 1, 0, and the last arrival makes the call.
  auto waiting = std::make_shared<size_t>(wanted.size());
  Delegate<void(int)> arrived(this, [waiting, callBack](int) {
    if (--*waiting > 0) return;
    MapVTTerrainManager::Instance()->ForceValidate(false);
    callBack();
  });
  for (int id : wanted) {
    if (Ref<RBigWorldMap> map = maps_.FindView(id)) {
      map->RegisterLoadedHandler(arrived);
    } else {
      arrived(id);  // somebody has unloaded the block meanwhile
    }
  }
}

void MapManager::LoadPreviewMap(ViewPort viewPort) {
  LUA_METHOD(LoadPreviewMap, viewPort);
  if (!TryLoadMaps(viewPort, true, false, true)) return;
  // Walks over a copy, so that loads set off by a preview can't change the set under the loop.
  for (int id : std::set(wanted_)) {
    if (Ref<RBigWorldMap> map = maps_.FindView(id)) map->LoadPreivewMap(viewPort);
  }
}

void MapManager::CancelPreviewMap() {
  LUA_METHOD(CancelPreviewMap);
  for (const auto& [id, map] : maps_.alive) map.render->CancelPreviewMap();
}

void MapManager::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  int lodId = refCast<LodIdChange>(message)->lodId;
  if (isDive_) {
    // During a dive the level is just remembered, and a later one replaces it. A dive through 3, 4
    // and 5 updates the tables once, to 5, when it ends.
    lastDiveLastLodId_ = lodId;
  } else {
    UpdateVTTerrainLod(lodId);
  }
}

void MapManager::OnDiveLod(const Ref<IMessage>& message) {
  LUA_METHOD(OnDiveLod, message);
  isDive_ = refCast<LodDiveMsg>(message)->IsDive;
  // -1 means that no level changed during the dive, so the tables are still right.
  if (isDive_ || lastDiveLastLodId_ == -1) return;
  UpdateVTTerrainLod(std::exchange(lastDiveLastLodId_, -1));
}

// Ground where nobody may build

bool MapManager::IsInBlock(Vec2 worldCenter, float radius) const {
  LUA_METHOD(IsInBlock, worldCenter, radius);
  // The circle is tested as the square around it: centre (50, 50) and radius 5 give a square from
  // 45 to 55 on both axes. Its corners count, too.
  return IsOverLayBlock({worldCenter.x - radius, worldCenter.y - radius, 2 * radius, 2 * radius});
}

bool MapManager::IsOverLayBlock(engine::Rect rect) const {
  LUA_METHOD(IsOverLayBlock, rect);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Vec2 center = rect.center();
  float half = rect.width / 2, tile = map->LogicSize;
  if (tile <= 0) return false;  // there is no world, so no tile
  for (int y = toInt((center.y - half) / tile); y <= toInt((center.y + half) / tile); ++y) {
    // Both ends are included. With tiles of 2, a centre at 10 and a half of 4, the tiles 3 to 7
    // are tested on that axis.
    for (int x = toInt((center.x - half) / tile); x <= toInt((center.x + half) / tile); ++x) {
      // Beyond the world's sides a number would be that of a tile in another row.
      bool isOutside = x < 0 || x >= toInt(map->WorldSize.x);
      if (isOutside || map->IsBlock(GameUtility::GetTileId(x, y))) return true;
    }
  }
  return false;
}

bool MapManager::IsPosInBlock(Vec2 worldPos) const {
  LUA_METHOD(IsPosInBlock, worldPos);
  return MapConfigManager::Instance()->IsBlock(GameUtility::GetTileId(worldPos));
}

void MapManager::SetBlockMeshVisible(bool isVisible) {
  LUA_METHOD(SetBlockMeshVisible, isVisible);
  // Remembered as well as passed on, since LoadMap gives it to blocks that come later and
  // ShowHighTower reads it.
  isShowBlockMesh_ = isVisible;
  for (const auto& [id, map] : maps_.alive) map.render->ShowBlockMesh(isVisible);
  MapVTTerrainManager::Instance()->SetBlockLayerVisible(isVisible);
  ShowHighTower();
}

// Marks the high tower's ground, which the rules may move or give free at any time.
void MapManager::ShowHighTower() {
  LUA_METHOD(ShowHighTower);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  if (!map->IsHightTowerAvaiable()) return heighTowerBlock_.TakeOff();
  // This method is handed over as the handler, so when it is called again it reads the tower's
  // state and area afresh.
  heighTowerBlock_.Wear(isShowBlockMesh_ ? map->HighTowerBlockPath : "", none, this,
                        &MapManager::ShowHighTower);
  Ref<engine::SceneObject> block = heighTowerBlock_.Model();
  // There may be no model yet, and then there is nothing to place.
  if (!block) return;
  Vec2 center = map->GetHighTowerArea().center();
  // The map is flat: the area's y is the world's z, and height is the middle value.
  block->transform()->setPosition({center.x, highTowerHeight, center.y});
  block->transform()->setRotation(engine::Quat::identity);
}

// What shows of the blocks

void MapManager::SetMapTerrainsVisible(bool isVisible) {
  LUA_METHOD(SetMapTerrainsVisible, isVisible);
  for (const auto& [id, map] : maps_.alive) map.render->SetRenderActive(isVisible);
}
void MapManager::SetMapTerrainVisible(int mapId, bool isVisible) {
  LUA_METHOD(SetMapTerrainVisible, mapId, isVisible);
  // A block that isn't loaded is passed over, and the wish isn't kept for a later load.
  if (Ref<RBigWorldMap> map = maps_.FindView(mapId)) map->SetRenderActive(isVisible);
}

void MapManager::SetMapRectVisble(Vec2 viewCenter, engine::Rect rect, bool isVisible) {
  LUA_METHOD(SetMapRectVisble, viewCenter, rect, isVisible);
  for (int id : GameUtility::CalRectOverLapMapIds(rect)) {
    if (Ref<RBigWorldMap> map = maps_.FindView(id)) map->SetRectVisible(rect, isVisible);
  }
}
void MapManager::SetMapBlockVisible(bool isVisible) {
  LUA_METHOD(SetMapBlockVisible, isVisible);
  // Kept so that IsMapBlockVisible can answer even with no block loaded.
  isBlockActorVisible_ = isVisible;
  for (const auto& [id, map] : maps_.alive) map.render->SetBlockActorVisible(isVisible);
}
bool MapManager::IsMapBlockVisible() const {
  LUA_METHOD(IsMapBlockVisible);
  return isBlockActorVisible_;
}

}  // namespace client

// Both bases are templates, so their members for MapManager are instantiated here, where the
// bodies are included.
template class client::ManagerBase<client::MapManager>;
template class client::ModuleManager<client::MapManager>;
