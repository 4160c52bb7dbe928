/*
 * Brings one block's baked page into the scene and takes it out again. LoadTable settles the
 * model's path and the layer and has to come first. LoadAllPages then loads the model, and
 * PageArrived puts a copy into the scene, sets its layer and calls back. Clear undoes this but
 * keeps path and layer, so that LoadAllPages can run again. Only after Destroy does LoadTable
 * accept another block.
 */
#include "client/world/map/pages/vt_table.h"

#include "client/assets/asset_reference.h"
#include "client/core/game_utility/grid.h"
#include "client/core/logger.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

void VTTable::LoadTable(int mapNum) {
  LUA_METHOD(LoadTable, mapNum);
  if (isLoaded_) return;
  isLoaded_ = true;
  mapId_ = mapNum;
  std::string level = "MapBakeTerrain" + std::to_string(MipMapLevel);
  if (MapConfigManager::Instance()->CurWorldMode == WorldEnum::SmallWorld) {
    // Here each block has a model of its own: block 12 on level 1 gives PrefabPath followed by
    // S12MapBakeTerrain1.
    tilePrefabPath_ = PrefabPath + "S" + std::to_string(mapNum) + level;
    layer_ = 0;
  } else {
    tilePrefabPath_ = PrefabPath + level;
    layer_ = LayerOf(mapNum);
  }
}

int VTTable::LayerOf(int mapId) {
  LUA_STATIC(VTTable, LayerOf, mapId);
  if (mapId < 0) return -1;
  Grid blocks{engine::toInt(MapConfigManager::Instance()->MapCellCount.x)};
  // Column 3, row 1 gives 3 % 2 + 1 % 2 * 2 = 3. Blocks that touch, even at a corner, differ in
  // one of the two remainders and so in their layer.
  return blocks.Column(mapId) % 2 + blocks.Row(mapId) % 2 * 2;
}

void VTTable::LoadAllPages(const Delegate<void(int mapId)>& callBack) {
  LUA_METHOD(LoadAllPages, callBack);
  if (tilePrefabPath_.empty() || !isLoaded_) return;
  if (tile_) return callBack(mapId_);
  // Clear does nothing while this is set, so a new load has to reset it or could not be undone.
  isClear_ = false;
  if (isLoading_) return;
  callBack_ = callBack;
  isLoading_ = true;
  tileAsset_.LoadUnpaced(tilePrefabPath_, this, &VTTable::PageArrived);
}

bool VTTable::PageArrived(const Ref<engine::Template>& model) {
  LUA_METHOD(PageArrived, model);
  isLoading_ = false;
  Ref<engine::SceneObject> page = engine::copy(model);
  if (page) {
    tile_ = page;
    ShowLayer(page);
  }
  // The field is emptied before the call, so that a callback which starts another load can store
  // its own. The call is made without a page too.
  std::exchange(callBack_, none)(mapId_);
  return static_cast<bool>(page);
}

void VTTable::ShowLayer(const Ref<engine::SceneObject>& page) const {
  LUA_METHOD(ShowLayer, page);
  if (layer_ == -1) {
    Logger::LogError("MapVTTable.LoadAllPages failed _Tex2DArrayIdx == -1");
    return;
  }
  auto renderer = page->inChildren<engine::MeshRenderer>(true);
  if (!renderer) {
    Logger::LogError(tilePrefabPath_ + " has no mesh renderer");
    return;
  }
  renderer->setValue("_tex2DArrayIdx", layer_);
}

void VTTable::Clear() {
  LUA_METHOD(Clear);
  if (isClear_) return;
  isClear_ = true;
  isLoading_ = false;
  callBack_ = none;
  engine::destroy(tile_.lock());
  tile_ = none;
  tileAsset_.Release();
}

void VTTable::Destroy() {
  LUA_METHOD(Destroy);
  Clear();
  isLoaded_ = false;
}

Ref<engine::Transform> VTTable::TileTran() const {
  LUA_GET(TileTran);
  return tile_ ? tile_->transform() : none;
}
bool VTTable::IsClear() const { LUA_GET(IsClear, isClear_); }
bool VTTable::IsLoaded() const { LUA_GET(IsLoaded, isLoaded_); }
int VTTable::MapId() const { LUA_GET(MapId, mapId_); }
bool VTTable::IsTexAllLoaded() const {
  LUA_GET(IsTexAllLoaded);
  return false;  // the page's material loads its textures
}

REGISTER_TYPE(VTTable);

}  // namespace client
