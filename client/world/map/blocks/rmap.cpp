#include "client/world/map/blocks/rmap.h"

#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "client/core/logger.h"
#include "client/core/pools/node_object_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

RMap::RMap() { LUA_CONSTRUCTOR(RMap); }

void RMap::Start() {
  LUA_METHOD(Start);
  RActor::Start();
  LoadRes();
}

void RMap::LoadRes() { LUA_METHOD(LoadRes); }

void RMap::CreateGo(const std::string& prefabName) {
  LUA_METHOD(CreateGo, prefabName);
  if (!IsIgnoreVTTerrain && MapVTTerrainManager::Instance()->IsActive()) {
    SetTarget(NodeObjectManager::Instance()->Spawn()->transform());
    OnMapLoaded();
    return;
  }
  if (mapAsset_) return;
  std::string path = "models/prefabs/" + prefabName;
  mapAsset_ = ResManager::Instance()->AsyncLoadAsset(
      path, {this, [this, path](Ref<engine::Entity> model) {
               if (!IsEnable()) return;
               if (auto ground = engine::copy(refCast<engine::Template>(model))) {
                 SetTarget(ground->transform());
                 terrainRender_ = ground->inChildren<engine::MeshRenderer>(true);
                 if (!terrainRender_) {
                   Logger::LogError("RMap.CreateGo load " + path + " not find meshRender");
                 }
                 OnMapLoaded();
               }
               OnMapTerrainLoaded();
             }});
}

void RMap::SetTarget(const Ref<Transform>& target) {
  LUA_METHOD(SetTarget, target);
  if (Ref<Transform> old = Target()) NodeObjectManager::Instance()->Close(old->object());
  defaultLayer_ = engine::Layers::number("TerrianLayer");
  target->object()->setLayer(defaultLayer_);
  target->setPosition(LogicActor()->GetCurPosition());
  Target(target);
}

void RMap::WorldTransformPositionChange(engine::Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
  Target()->setPosition(postion);
}

void RMap::OnMapLoaded() { LUA_METHOD(OnMapLoaded); }

void RMap::OnMapTerrainLoaded() {
  LUA_METHOD(OnMapTerrainLoaded);
  isTerrainLoaded_ = true;
  std::exchange(OnMapTerrainLoadedListener, {})(ID());
}

void RMap::RegisterTerrainLoadedHandler(const Delegate<void(int mapId)>& handler) {
  LUA_METHOD(RegisterTerrainLoadedHandler, handler);
  if (isTerrainLoaded_) return handler(ID());
  OnMapTerrainLoadedListener.add(handler);
}

void RMap::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  if (Ref<Transform> ground = Target()) NodeObjectManager::Instance()->Close(ground->object());
  Target(none);
  if (mapAsset_) {
    if (!isTerrainLoaded_) OnMapTerrainLoaded();
    std::exchange(mapAsset_, none)->Release();
  }
  isTerrainLoaded_ = IsIgnoreVTTerrain = false;
  RActor::Disable();
}

}  // namespace client
