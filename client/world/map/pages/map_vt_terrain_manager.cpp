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

Ref<MapVTConfig> Config() {
  Ref<MapConfigManager> map = MapConfigManager::InstanceIfAlive();
  return map ? map->GetMapVTConfig() : none;
}

}  // namespace

void MapVTTerrainManager::Init() {
  LUA_METHOD(Init);
  if (isInit_) return;
  CreateQuadActor("TelmZrpShader/Environment/TelmZrp_LandLod");
  if (BigWorldManager::Instance()->CurWorldMode() == MapMode::Bigworld) InitTerrain();
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {this, &MapVTTerrainManager::OnLodChange});
  Ref<MapVTConfig> config = Config();
  Ref<MapLod> lods = MapConfigManager::Instance()->GetMapLod();
  if (config && !config->VTTables.empty() && lods) {
    for (const LodData& band : lods->LodDatas) {
      if (band.Id != config->VTTables.front()->LodId) continue;
      validCameraHeight_ = band.Min;
      break;
    }
  }
  isInit_ = true;
}

void MapVTTerrainManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (waitingLodId_ >= 0) InnerUpdateLodVTTables(std::exchange(waitingLodId_, -1));
  if (vtTerrainRect_ == engine::Rect()) UpdateMapsViewVTTables(false);
  if (isWholeTerrainVisible_) ShowPagesAlone();  // a camera that jumped has asked for it in vain
}

void MapVTTerrainManager::Destroy() {
  LUA_METHOD(Destroy);
  DestroyGround();
  awaited_.clear();
  waitingLodId_ = -1;
  ManagerBase::Destroy();
}

// Blocks

void MapVTTerrainManager::LoadMapVTTable(int mapId) {
  LUA_METHOD(LoadMapVTTable, mapId);
  Ref<MapVTConfig> config = Config();
  if (!config) return;
  Ref<MapVTTable> block = config->LoadVtTables(mapId);
  if (!blocks_.contains(mapId)) {
    vtTerrainRect_ = {};  // it may lie between the others
    awaited_.insert(mapId);
  }
  blocks_[mapId] = block;
  if (lastLodId_ >= 0) block->UpdateVtTable(lastLodId_);
  if (isActive_) MapManager::Instance()->SetMapTerrainVisible(mapId, false);
}

void MapVTTerrainManager::DestroyVTTable(int mapId) {
  LUA_METHOD(DestroyVTTable, mapId);
  if (Ref<MapVTConfig> config = Config()) config->DestroyVtTables(mapId);
  blocks_.erase(mapId);
  if (awaited_.contains(mapId)) PageArrived(mapId);  // it won't
}

// Heights

bool MapVTTerrainManager::HasPages(int lodId) const {
  LUA_METHOD(HasPages, lodId);
  Ref<MapVTConfig> config = Config();
  return config && !config->VTTables.empty() && lodId >= config->VTTables.front()->LodId;
}

void MapVTTerrainManager::UpdateLodVTTables(int curLodId) {
  LUA_METHOD(UpdateLodVTTables, curLodId);
  if (!isInit_) return;
  Ref<MapVTConfig> config = Config();
  if (!config || config->VTTables.empty()) return SetVTTerrainValidate(false);
  if (HasPages(curLodId)) {
    waitingLodId_ = curLodId;
    return;
  }
  waitingLodId_ = -1;
  SetDetailMapTerrainVisible(MapManager::Instance()->GetAllRenderMaps());
  lastLodId_ = curLodId;
}

void MapVTTerrainManager::InnerUpdateLodVTTables(int curLodId) {
  LUA_METHOD(InnerUpdateLodVTTables, curLodId);
  if (!isInit_ || !HasPages(curLodId)) return;
  bool wasActive = isActive_;
  SetVTTerrainValidate(true);
  if (curLodId != lastLodId_ || isActive_ != wasActive) {
    lastLodId_ = curLodId;
    for (const auto& [id, block] : blocks_) block->UpdateVtTable(curLodId);
    UpdateMapsViewVTTables(true);
  } else if (isActive_ && awaited_.empty()) {
    MapManager::Instance()->SetMapTerrainsVisible(false);
  }
}

void MapVTTerrainManager::SetDetailMapTerrainVisible(
    const OrderedMap<int, Ref<RBigWorldMap>>& renderMaps) {
  LUA_METHOD(SetDetailMapTerrainVisible, renderMaps);
  if (!isActive_) return;
  isActive_ = false;
  SetWholeWorldTerrainVisible(true);  // as always near the ground
  OnMapVtTerrainChange();
  auto pending = awaitedTerrains_ = std::make_shared<size_t>(renderMaps.size());
  for (const auto& [id, map] : renderMaps) {
    map->RegisterTerrainLoadedHandler({this, [this, pending](int) {
                                         bool isLast = --*pending == 0;
                                         // Unless the camera has gone up again.
                                         if (isLast && pending == awaitedTerrains_) ShowTerrains();
                                       }});
  }
}

void MapVTTerrainManager::ShowTerrains() {
  LUA_METHOD(ShowTerrains);
  awaitedTerrains_ = nullptr;
  MapManager::Instance()->SetMapTerrainsVisible(true);
  ClearPages();
}

void MapVTTerrainManager::ClearPages() {
  LUA_METHOD(ClearPages);
  for (const auto& [id, block] : blocks_) block->ClearTerrain();
}

// Views

void MapVTTerrainManager::UpdateMapsViewVTTables(bool isLodChange) {
  LUA_METHOD(UpdateMapsViewVTTables, isLodChange);
  if (!isInit_ || !isActive_) return;
  if (lastLodId_ == -1) {
    if (auto band = LodManager::Instance()->GetCurLod()) UpdateLodVTTables(band->Id);
  }
  if (!isActive_ || blocks_.empty() || lastLodId_ == -1) return;

  bool changed = isLodChange;
  Vec2 min{INFINITY, INFINITY}, max = -min;
  for (const auto& [id, block] : blocks_) {
    engine::Rect area = GameUtility::GetMapRect(id);
    min = {std::min(min.x, area.x), std::min(min.y, area.y)};
    max = {std::max(max.x, area.right()), std::max(max.y, area.top())};
    if (!block->CurVtTable()) {
      block->UpdateVtTable(lastLodId_);
      changed = true;
    }
    if (block->CurVtTable() && block->CurVtTable()->IsClear()) changed = true;
  }
  engine::Rect rect{min.x, min.y, max.x - min.x, max.y - min.y};
  if (rect == vtTerrainRect_ && !changed) return;
  vtTerrainRect_ = rect;
  SetWholeWorldTerrainVisible(true);
  awaited_.clear();
  for (const auto& [id, block] : blocks_) awaited_.insert(id);
  for (const auto& [id, block] : blocks_) {
    block->SetStaticQuadMode({this, &MapVTTerrainManager::PageArrived});
  }
}

void MapVTTerrainManager::PageArrived(int mapId) {
  LUA_METHOD(PageArrived, mapId);
  awaited_.erase(mapId);
  ShowPagesAlone();
}

void MapVTTerrainManager::ShowPagesAlone() {
  LUA_METHOD(ShowPagesAlone);
  if (!awaited_.empty() || blocks_.empty() || !isActive_) return;
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  Ref<WorldCameraHelper> camera = cameras ? cameras->GetWorldCamHelper() : none;
  if (!camera || camera->IsCameraQuickMove || camera->IsPreviewing()) return;
  MapManager::Instance()->SetMapTerrainsVisible(false);
  SetWholeWorldTerrainVisible(false);
}

bool MapVTTerrainManager::IsActive() const {
  LUA_METHOD(IsActive);
  return isActive_;
}

void MapVTTerrainManager::SetVTTerrainValidate(bool isValidate) {
  LUA_METHOD(SetVTTerrainValidate, isValidate);
  if (forceValidate_ || isValidate == isActive_) return;
  if (!isValidate) return SetDetailMapTerrainVisible(MapManager::Instance()->GetAllRenderMaps());
  isActive_ = true;
  awaitedTerrains_ = nullptr;
  vtTerrainRect_ = {};  // its pages are yet to come
}

void MapVTTerrainManager::ForceValidate(bool isForceValidate) {
  LUA_METHOD(ForceValidate, isForceValidate);
  forceValidate_ = isForceValidate;
  if (!isForceValidate && !isActive_) waitingLodId_ = lastLodId_;  // that it wasn't let follow
}

bool MapVTTerrainManager::CheckValidateDirect() const {
  LUA_METHOD(CheckValidateDirect);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  return isInit_ && camera && camera->transform()->position().y >= validCameraHeight_;
}

void MapVTTerrainManager::ReleaseAllPageTexs() {
  LUA_METHOD(ReleaseAllPageTexs);
  for (const auto& [id, block] : blocks_) {
    for (const Ref<VTTable>& level : block->VTTables) level->Clear();
    awaited_.insert(id);  // the next view brings them back
  }
  SetWholeWorldTerrainVisible(true);
}

}  // namespace client

template class client::ManagerBase<client::MapVTTerrainManager>;
