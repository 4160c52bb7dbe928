/*
 * Brings up one block of the world and takes it down again. LoadRes asks for the ground and the
 * block's data, which may arrive in either order: ConfigArrived leads through CreateMap to the
 * tree, and OnMapLoaded dresses the ground. Whichever comes second completes the block, since
 * OnMapLoaded reports to the base class only when IsResReady finds both. Wishes about terrain and
 * marks stay in fields, so that they can be applied to ground that comes later.
 */
#include "client/world/map/blocks/rbig_world_map.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/map/pages/vt_table.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "engine/scene/scene.h"

namespace client {

using Vorn::Rendering::KBigWorldLandBakeRenderFeature;

RBigWorldMap::RBigWorldMap() { LUA_CONSTRUCTOR(RBigWorldMap); }

void RBigWorldMap::Start() {
  LUA_METHOD(Start);
  if (IsEnable()) return;
  // OnMapLoaded reads a centre of zero as no view yet. Without the reset, a block that is started
  // again would act on the view of its former use.
  lastUpdateViewPort_ = {};
  RMap::Start();
  MapVTTerrainManager::Instance()->OnMapVtTerrainChange.add(
      {this, &RBigWorldMap::OnMapVtTerrrainChange});
}

void RBigWorldMap::LoadRes() {
  LUA_METHOD(LoadRes);
  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::CameraPreviewChange, {this, &RBigWorldMap::UpdateViewMap});
  events->AddListener(EEventType::LodChange, {this, &RBigWorldMap::OnLodChange});
  BigworldFogManager::Instance()->OnFogChange.add({this, &RBigWorldMap::OnFogStateChange});
  int id = ID();
  if (id < 0) return;
  // Set before the request, so that ConfigArrived accepts the data even if it comes at once.
  configId_ = id;
  mapRect_ = GameUtility::GetMapRect(id);
  // The terrain loads without the block's own data, so that a camera that jumps here finds ground.
  LoadTerrain();
  MapConfigManager::Instance()->LoadMapConfig(
      id, {this, [this, id](const Ref<MapConfigData>& data) { ConfigArrived(id, data); }});
}

// An object that asked for block 5 and now serves block 9 drops the late data of 5. For its own
// block, the first usable data builds the tree, and a later call just refreshes the view.
void RBigWorldMap::ConfigArrived(int id, const Ref<MapConfigData>& data) {
  LUA_METHOD(ConfigArrived, id, data);
  if (configId_ != id) return;               // an earlier block has asked for this data
  if (mapConfigData_) return ProcessView();  // what stands on the block came after its ground
  if (data->Data) mapConfigData_ = data;     // missing data comes again once it is downloaded
  if (!data->IsDataReady()) {
    Logger::LogError("LoadMapconfig some error happend mapId:" + std::to_string(id) +
                     " logic ID:" + std::to_string(ID()));
  }
  CreateMap();
}

void RBigWorldMap::CreateMap() {
  LUA_METHOD(CreateMap);
  if (!MapConfigManager::Instance()->GetMapData(ID())) {
    Logger::LogError("RBigWorldMap.CreateMap failed: mapData == null");
    return StayBare();
  }
  // The tree comes first, because OnMapLoaded may update the view from it. If the ground came
  // earlier, OnMapLoaded has run without data and runs again here.
  LoadQuadTree(mapConfigData_->QuadTree);
  if (Target()) OnMapLoaded();
  if (isPreviewing_) ProcessPreview(ID());
}

bool RBigWorldMap::IsResReady() const {
  LUA_METHOD(IsResReady);
  return mapConfigData_ && RMap::IsResReady();
}

void RBigWorldMap::LoadTerrain() {
  LUA_METHOD(LoadTerrain);
  CreateGo(MapConfigManager::Instance()->MapTerrainPrefabName());
}

// The tree passed in is just checked for presence; ChooseTree picks by the current band of
// heights.
void RBigWorldMap::LoadQuadTree(const Ref<MapQuadTree>& mapQuadTree) {
  LUA_METHOD(LoadQuadTree, mapQuadTree);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  if (!band) {
    Logger::LogError("Map" + std::to_string(ID()) + ".LoadQuadTree failed cur LodData is null");
  } else if (!mapQuadTree) {
    Logger::LogError(std::to_string(ID()) + "not find QuadTree");
  } else {
    ChooseTree(band->Id);
  }
}

void RBigWorldMap::OnMapVtTerrrainChange() {
  LUA_METHOD(OnMapVtTerrrainChange);
  if (!MapVTTerrainManager::Instance()->IsActive()) LoadTerrain();
}

// Can run more than once for a block, so its steps have to bear repeating. New ground knows
// nothing of earlier wishes, hence mark and layer are set again from the stored flags.
void RBigWorldMap::OnMapLoaded() {
  LUA_METHOD(OnMapLoaded);
  blockMesh_.TakeOff();  // the mark goes with the former ground
  ShowBlockMesh(isShowBlockMesh_);
  SetRenderActive(isTerrainRenderActive_);
  if (terrainRender_) ChooseTextureLayer();
  // The camera moved while the ground was loading.
  if (lastUpdateViewPort_.Center != engine::Vec2()) UpdateViewMap(none);
  // The map isn't loaded while its data is yet to come, nor if who heard of the view has
  // unloaded it.
  if (IsResReady()) RMap::OnMapLoaded();
}

void RBigWorldMap::ChooseTextureLayer() {
  LUA_METHOD(ChooseTextureLayer);
  terrainRender_->setValue("_tex2DArrayIdx", VTTable::LayerOf(ID()));
}

// Hides the terrain by its layer and leaves the objects active. Before the ground is there just
// the wish is stored, and OnMapLoaded applies it.
void RBigWorldMap::SetRenderActive(bool isActive) {
  LUA_METHOD(SetRenderActive, isActive);
  isTerrainRenderActive_ = isActive;
  const int layer = isActive ? defaultLayer_ : engine::Layers::number(GameDefine::INVISIBLE_LAYER);
  if (Target()) Target()->object()->setLayer(layer);
  for (const Weak<engine::Renderer>& part : terrainParts_) {
    if (part) part->object()->setLayer(layer);
  }
  if (!terrainRender_) return;
  if (isActive) {
    KBigWorldLandBakeRenderFeature::AddLand(terrainRender_);
  } else {
    KBigWorldLandBakeRenderFeature::RemoveLand(terrainRender_);
  }
}

void RBigWorldMap::ShowBlockMesh(bool isShow) {
  LUA_METHOD(ShowBlockMesh, isShow);
  isShowBlockMesh_ = isShow;
  // Without data nothing is marked, but the wish is kept for OnMapLoaded.
  bool shows = isShow && mapConfigData_;
  for (const auto& [hash, body] : blockActorBodies_) {
    if (!body->MTActor) continue;
    shows ? StandOut(body->MTActor) : body->MTActor->RecoveryLayer();
  }
  if (!shows) return blockMesh_.TakeOff();
  if (!mapConfigData_->Data) return Logger::LogError("Can't find MapData" + std::to_string(ID()));
  const std::string& mesh = mapConfigData_->Data->BlockMeshName;
  if (mesh.empty() || !Target()) return;  // the next ground will ask for the mark again
  blockMesh_.Wear(GameDefine::PREFAB_PATH + mesh, Target(), this, [this] {
    blockMesh_.Model()->setName("BlockMesh");
    blockMesh_.Model()->transform()->setLocalPosition({});
  });
}

// Makes scenery that blocks the ground stand out. In content without this layer it looks as always.
void RBigWorldMap::StandOut(const Ref<MapTreeActor>& blocker) {
  LUA_METHOD(StandOut, blocker);
  int layer = engine::Layers::number("BlockEffectLayer");
  if (layer >= 0) blocker->SetLayer(layer);
}

void RBigWorldMap::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  // At shutdown a manager may be gone before the block, so each is asked for only if alive.
  if (Ref<EventManager> events = EventManager::InstanceIfAlive()) {
    events->RemoveListener(EEventType::CameraPreviewChange, {this, &RBigWorldMap::UpdateViewMap});
    events->RemoveListener(EEventType::LodChange, {this, &RBigWorldMap::OnLodChange});
  }
  if (Ref<BigworldFogManager> fog = BigworldFogManager::InstanceIfAlive()) {
    fog->OnFogChange.remove({this, &RBigWorldMap::OnFogStateChange});
  }
  if (Ref<MapVTTerrainManager> pages = MapVTTerrainManager::InstanceIfAlive()) {
    pages->OnMapVtTerrainChange.remove({this, &RBigWorldMap::OnMapVtTerrrainChange});
  }
  if (terrainRender_) KBigWorldLandBakeRenderFeature::RemoveLand(terrainRender_);
  LeaveView();
  if (mapQuadTree_) mapQuadTree_->ClearQuadTreeIgnore();
  blockMesh_.TakeOff();
  // The object may be started again for another block, so no delayed work, preview or hidden
  // terrain may carry over.
  isDelayUpdateView_ = isDelayCheckLodChange_ = isLodChangeSeen_ = false;
  isSpawnQueued_ = isPreviewing_ = false;
  isTerrainRenderActive_ = true;
  // With -1 here, late data no longer matches in ConfigArrived. The former id is set aside, so
  // that the data stays held until RMap::Disable is done. A block without a valid id has requested
  // nothing and releases nothing.
  int config = std::exchange(configId_, -1);
  RMap::Disable();
  if (config >= 0) MapConfigManager::Instance()->ReleaseMapConfig(config);
}

}  // namespace client
