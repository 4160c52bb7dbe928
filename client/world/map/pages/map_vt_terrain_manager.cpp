/*
 * Decides by the camera's height whether the ground is shown as baked pages, as the blocks' own
 * terrains or as the plain ground below. UpdateLodVTTables receives a band; one that has pages
 * waits for the next Tick, a lower one brings the detailed terrains back at once. While pages are
 * in use, isActive_ is set and awaited_ names the blocks whose page is still to come. ShowPages
 * reads both, and hides everything else only when no page is missing and the camera rests. Init
 * has to run first, since bands are ignored until then.
 */
#include "client/world/map/pages/map_vt_terrain_manager.h"

#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/map_vt_config.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/world_camera_helper.h"

namespace client {

using engine::Vec2;

namespace {

// None once the config manager is gone, for instance while the game shuts down, so callers test
// the result.
Ref<MapVTConfig> Config() {
  Ref<MapConfigManager> map = MapConfigManager::InstanceIfAlive();
  return map ? map->GetMapVTConfig() : none;
}

}  // namespace

void MapVTTerrainManager::Init() {
  LUA_METHOD(Init);
  if (isInit_) return;
  CreateQuadActor("TelmZrpShader/Environment/TelmZrp_LandLod");
  land_.LoadUnpaced(GameDefine::PREFAB_PATH + MapConfigManager::Instance()->MapTerrainPrefabName(),
                    this, [](const Ref<engine::Template>& land) { return !!land; });
  // Outside the big world there is no plain ground, and the calls that show or hide it do nothing.
  if (BigWorldManager::Instance()->CurWorldMode() == MapMode::Bigworld) InitTerrain();
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {this, &MapVTTerrainManager::OnLodChange});
  Ref<MapVTConfig> config = Config();
  Ref<MapLod> lods = MapConfigManager::Instance()->GetMapLod();
  if (config && !config->VTTables.empty() && lods) {
    for (const LodData& band : lods->LodDatas) {
      // Looks for the band at which the first level begins. If that level has LodId 3 and band 3
      // starts at height 40, CheckValidateDirect answers yes from 40 upwards.
      if (band.Id != config->VTTables.front()->LodId) continue;
      validCameraHeight_ = band.Min;
      break;
    }
  }
  isInit_ = true;
}

void MapVTTerrainManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // -1 means that no band waits. The value is taken out before the call, so each band is handled
  // once.
  if (waitingLodId_ >= 0) InnerUpdateLodVTTables(std::exchange(waitingLodId_, -1));
  if (isWholeTerrainVisible_) ShowPages();  // the camera may have come to rest
}

// Pages of the blocks

void MapVTTerrainManager::LoadMapVTTable(int mapId) {
  LUA_METHOD(LoadMapVTTable, mapId);
  Ref<MapVTConfig> config = Config();
  if (!config) return;
  Ref<MapVTTable> block = blocks_[mapId] = config->LoadVtTables(mapId);
  // Before the first band is known there is nothing to choose by; UpdateMapsViewVTTables makes the
  // choice later.
  if (lastLodId_ >= 0) block->UpdateVtTable(lastLodId_);
  // With a low camera the block keeps its own terrain, and its copies only lie ready.
  if (!isActive_) return;
  MapManager::Instance()->SetMapTerrainVisible(mapId, false);
  AskForPage(mapId, block);
  ShowPages();
}

void MapVTTerrainManager::DestroyVTTable(int mapId) {
  LUA_METHOD(DestroyVTTable, mapId);
  if (Ref<MapVTConfig> config = Config()) config->DestroyVtTables(mapId);
  blocks_.erase(mapId);
  // Otherwise ShowPages would wait for a page that no longer has a block, and the plain ground
  // would never be hidden.
  awaited_.erase(mapId);
}

// Heights of the camera

bool MapVTTerrainManager::HasPages(int lodId) const {
  LUA_METHOD(HasPages, lodId);
  Ref<MapVTConfig> config = Config();
  return config && !config->VTTables.empty() && lodId >= config->VTTables.front()->LodId;
}

void MapVTTerrainManager::UpdateLodVTTables(int curLodId) {
  LUA_METHOD(UpdateLodVTTables, curLodId);
  if (!isInit_) return;
  Ref<MapVTConfig> config = Config();
  // Without levels there are no pages to show, so the detailed terrains take over.
  if (!config || config->VTTables.empty()) return SetVTTerrainValidate(false);
  if (HasPages(curLodId)) {
    // Only the newest band is kept. If the camera passes bands 5, 6 and 7 between two ticks, pages
    // are asked for 7 alone.
    waitingLodId_ = curLodId;
    return;
  }
  // Drops a band that still waits, so a short trip up and down within one tick loads no pages.
  waitingLodId_ = -1;
  SetDetailMapTerrainVisible(MapManager::Instance()->GetAllRenderMaps());
  lastLodId_ = curLodId;
}

void MapVTTerrainManager::InnerUpdateLodVTTables(int curLodId) {
  LUA_METHOD(InnerUpdateLodVTTables, curLodId);
  if (!isInit_ || !HasPages(curLodId)) return;
  lastLodId_ = curLodId;
  // SetVTTerrainValidate updates the blocks itself when it switches the pages on, so each case
  // updates them once.
  isActive_ ? UpdateMapsViewVTTables(true) : SetVTTerrainValidate(true);
}

void MapVTTerrainManager::SetDetailMapTerrainVisible(
    const OrderedMap<int, Ref<RBigWorldMap>>& renderMaps) {
  LUA_METHOD(SetDetailMapTerrainVisible, renderMaps);
  // Only the change from pages to terrains does any work; further low bands end here.
  if (!std::exchange(isActive_, false)) return;
  SetWholeWorldTerrainVisible(true);  // the plain ground always shows when the camera is low
  OnMapVtTerrainChange();
  for (const auto& [id, map] : renderMaps) {
    // The pages stay where they are for now. Each block changes over in ShowTerrain, when its own
    // terrain is loaded.
    map->RegisterTerrainLoadedHandler({this, &MapVTTerrainManager::ShowTerrain});
  }
}

// A block's own terrain takes the place of its page, unless the camera has gone up again.
void MapVTTerrainManager::ShowTerrain(int mapId) {
  LUA_METHOD(ShowTerrain, mapId);
  const Ref<MapVTTable>* block = blocks_.find(mapId);
  // The call may come late, when the pages are wanted again or the block has been unloaded.
  if (isActive_ || !block) return;
  // The terrain is shown before the page is cleared, so the block isn't bare in between.
  MapManager::Instance()->SetMapTerrainVisible(mapId, true);
  (*block)->ClearTerrain();
}

// Pages in view

void MapVTTerrainManager::UpdateMapsViewVTTables(bool isLodChange) {
  LUA_METHOD(UpdateMapsViewVTTables, isLodChange);
  if (!isInit_ || !isActive_) return;
  if (lastLodId_ == -1) {
    // A high band only waits for Tick here, so lastLodId_ can still be -1 in the loop below. The
    // blocks then get their level with the next Tick.
    if (auto band = LodManager::Instance()->GetCurLod()) UpdateLodVTTables(band->Id);
  }
  for (const auto& [id, block] : blocks_) {
    // A block without a level counts as changed, which also keeps the test for a cleared page
    // below from using a missing level.
    bool isOther = isLodChange || !block->CurVtTable();
    if (isOther) block->UpdateVtTable(lastLodId_);
    if (isOther || block->CurVtTable()->IsClear()) AskForPage(id, block);
  }
  ShowPages();
}

void MapVTTerrainManager::AskForPage(int mapId, const Ref<MapVTTable>& block) {
  LUA_METHOD(AskForPage, mapId, block);
  // Noted before the request: if the page came at once, PageArrived would erase the number first,
  // and it would then stay in the list for good.
  awaited_.insert(mapId);
  block->SetStaticQuadMode({this, &MapVTTerrainManager::PageArrived});
}

engine::Rect MapVTTerrainManager::_vtTerrainRect() const {
  LUA_GET(_vtTerrainRect);
  // Without blocks the infinite start values below would remain.
  if (blocks_.empty()) return {};
  // Starts inside out, so that the first block sets all four sides. Blocks of 100 by 100 at (0, 0)
  // and (100, 200) give a rectangle at (0, 0), 200 wide and 300 high.
  Vec2 min{INFINITY, INFINITY}, max = -min;
  for (const auto& [id, block] : blocks_) {
    engine::Rect area = GameUtility::GetMapRect(id);
    min = {std::min(min.x, area.x), std::min(min.y, area.y)};
    max = {std::max(max.x, area.right()), std::max(max.y, area.top())};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

void MapVTTerrainManager::PageArrived(int mapId) {
  LUA_METHOD(PageArrived, mapId);
  awaited_.erase(mapId);
  ShowPages();
}

// Once all pages are there and the camera rests, nothing shows beside them.
void MapVTTerrainManager::ShowPages() {
  LUA_METHOD(ShowPages);
  if (!isActive_) return;
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  Ref<WorldCameraHelper> camera = cameras ? cameras->GetWorldCamHelper() : none;
  // Without a camera helper the camera counts as moving, and the plain ground stays.
  bool rests = camera && !camera->IsCameraQuickMove && !camera->IsPreviewing();
  bool areAlone = rests && !blocks_.empty() && awaited_.empty();
  // This only ever hides the terrains; ShowTerrain shows them again, block by block.
  if (areAlone) MapManager::Instance()->SetMapTerrainsVisible(false);
  SetWholeWorldTerrainVisible(!areAlone);
}

bool MapVTTerrainManager::IsActive() const {
  LUA_METHOD(IsActive);
  return isActive_;
}

void MapVTTerrainManager::SetVTTerrainValidate(bool isValidate) {
  LUA_METHOD(SetVTTerrainValidate, isValidate);
  if (forceValidate_ || isValidate == isActive_) return;
  if (!isValidate) return SetDetailMapTerrainVisible(MapManager::Instance()->GetAllRenderMaps());
  // Set before the call, which returns at once while the pages are inactive.
  isActive_ = true;
  UpdateMapsViewVTTables(true);
}

void MapVTTerrainManager::ForceValidate(bool isForceValidate) {
  LUA_METHOD(ForceValidate, isForceValidate);
  // While this is set, SetVTTerrainValidate changes nothing. Once it is lifted, Tick takes up the
  // band that is left waiting, and InnerUpdateLodVTTables ignores one that has no pages.
  forceValidate_ = isForceValidate;
  // Blocks that didn't follow the camera while the answer was forced do so now. A band that waits
  // is newer than the last one.
  if (!isForceValidate && !isActive_ && waitingLodId_ < 0) waitingLodId_ = lastLodId_;
}

bool MapVTTerrainManager::CheckValidateDirect() const {
  LUA_METHOD(CheckValidateDirect);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  // Goes by the camera's height at this moment. isActive_ follows only with a later Tick, and can
  // be held by ForceValidate.
  return isInit_ && camera && camera->transform()->position().y >= validCameraHeight_;
}

void MapVTTerrainManager::ReleaseAllPageTexs() {
  LUA_METHOD(ReleaseAllPageTexs);
  for (const auto& [id, block] : blocks_) {
    for (const Ref<VTTable>& level : block->VTTables) level->Clear();
    // Counting the block as awaited also makes ShowPages bring back the plain ground, which covers
    // the gap until the pages return.
    awaited_.insert(id);  // the next view brings the page back
  }
  ShowPages();
}

}  // namespace client

// Creates the base class's members for this manager here, once for the whole program.
template class client::ManagerBase<client::MapVTTerrainManager>;
