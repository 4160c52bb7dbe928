#include "client/world/map/blocks/map_manager.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"

namespace client {

Ref<LMap> MapManager::LoadMap(int id, bool isIgnoreVTTerrain) {
  LUA_METHOD(LoadMap, id, isIgnoreVTTerrain);
  if (id < 0) {
    Logger::LogError("MapManager.LoadMap failed mapId:" + std::to_string(id));
    return none;
  }
  if (Ref<LMap>* loaded = logicMap_.find(id)) return *loaded;
  auto logic = New<LMap>();
  logic->ID(id);
  logic->Start();
  logic->SetCurPosition(GameUtility::GetMapCenter(id), false);
  auto render = New<RBigWorldMap>();
  render->ID(id);
  render->LogicActor(logic);
  render->IsIgnoreVTTerrain = isIgnoreVTTerrain;
  render->Start();
  logicMap_[id] = logic;
  renderMap_[id] = render;
  MapVTTerrainManager::Instance()->LoadMapVTTable(id);
  return logic;
}

void MapManager::UnLoadMap(int id) {
  LUA_METHOD(UnLoadMap, id);
  if (Ref<LMap>* found = logicMap_.find(id)) {
    Ref<LMap> logic = *found;
    Ref<RBigWorldMap> render = renderMap_[id];
    logicMap_.erase(id);
    renderMap_.erase(id);
    logic->Disable();
    render->Disable();
  }
  MapVTTerrainManager::Instance()->DestroyVTTable(id);
}

void MapManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  MapVTTerrainManager::Instance()->Tick(deltaTime);
}

void MapManager::Destroy() {
  LUA_METHOD(Destroy);
  for (const auto& [id, logic] : logicMap_) UnLoadMap(id);
  Vorn::Rendering::KBigWorldLandBakeRenderFeature::Clear();
  ModuleManager::Destroy();
}

OrderedMap<int, Ref<RBigWorldMap>> MapManager::GetAllRenderMaps() const {
  LUA_METHOD(GetAllRenderMaps);
  return renderMap_;
}

void MapManager::SetMapTerrainsVisible(bool isVisible) {
  LUA_METHOD(SetMapTerrainsVisible, isVisible);
  for (const auto& [id, map] : renderMap_) map->SetRenderActive(isVisible);
}

void MapManager::SetMapTerrainVisible(int mapId, bool isVisible) {
  LUA_METHOD(SetMapTerrainVisible, mapId, isVisible);
  if (Ref<RBigWorldMap>* map = renderMap_.find(mapId)) (*map)->SetRenderActive(isVisible);
}

}  // namespace client

template class client::ManagerBase<client::MapManager>;
template class client::ModuleManager<client::MapManager>;
