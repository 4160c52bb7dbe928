#include "client/world/map/blocks/rbig_world_map.h"

#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "engine/scene/scene.h"

namespace client {

using Vorn::Rendering::KBigWorldLandBakeRenderFeature;

RBigWorldMap::RBigWorldMap() { LUA_CONSTRUCTOR(RBigWorldMap); }

void RBigWorldMap::Start() {
  LUA_METHOD(Start);
  RMap::Start();
  MapVTTerrainManager::Instance()->OnMapVtTerrainChange.add(
      {this, &RBigWorldMap::OnMapVtTerrrainChange});
}

void RBigWorldMap::LoadRes() {
  LUA_METHOD(LoadRes);
  CreateGo("MapTerrain");
}

void RBigWorldMap::OnMapVtTerrrainChange() {
  LUA_METHOD(OnMapVtTerrrainChange);
  if (!MapVTTerrainManager::Instance()->IsActive()) CreateGo("MapTerrain");
}

void RBigWorldMap::OnMapLoaded() {
  LUA_METHOD(OnMapLoaded);
  RMap::OnMapLoaded();
  SetRenderActive(isTerrainRenderActive_);
}

void RBigWorldMap::SetRenderActive(bool isActive) {
  LUA_METHOD(SetRenderActive, isActive);
  isTerrainRenderActive_ = isActive;
  if (Target()) {
    Target()->object()->setLayer(isActive ? defaultLayer_
                                          : engine::Layers::number("InVisableLayer"));
  }
  if (!terrainRender_) return;
  if (isActive) {
    KBigWorldLandBakeRenderFeature::AddLand(terrainRender_);
  } else {
    KBigWorldLandBakeRenderFeature::RemoveLand(terrainRender_);
  }
}

void RBigWorldMap::Disable() {
  LUA_METHOD(Disable);
  if (IsEnable()) {
    if (terrainRender_) KBigWorldLandBakeRenderFeature::RemoveLand(terrainRender_);
    MapVTTerrainManager::Instance()->OnMapVtTerrainChange.remove(
        {this, &RBigWorldMap::OnMapVtTerrrainChange});
    isTerrainRenderActive_ = true;
  }
  RMap::Disable();
}

}  // namespace client
