/*
 * Shows a level by loading its two assets side by side, then its ground, then its bodies. LoadRes
 * starts both loads, and CheckConfigLoadDone goes on only when the second has arrived. OnMapLoaded
 * later calls LoadActors, which hands the bodies to LoadMapActor one by one. lastViewBodies_
 * records those taken in, so that none is loaded twice and Disable can delete their actors.
 */
#include "client/world/map/levels/rlevel_map.h"

#include "client/core/logger.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/lod/map_actor.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "engine/scene/scene_object.h"

namespace client {

RLevelMap::RLevelMap(int id, const Ref<LActor>& logic) : RMap(id, logic) {
  LUA_CONSTRUCTOR(RLevelMap, id, logic);
}

// The pointer to member tells where the loaded asset goes, so one function serves both the map
// data and the tree.
template <class T>
void RLevelMap::Load(HeldAsset& asset, const char* path, Ref<T> RLevelMap::*place) {
  asset.Load(path + std::to_string(ID()), this, [=, this](const Ref<T>& loaded) {
    this->*place = loaded;
    CheckConfigLoadDone();
    return true;
  });
}

void RLevelMap::LoadRes() {
  LUA_METHOD(LoadRes);
  if (ID() < 0) return;
  IsIgnoreVTTerrain = true;  // the world's pages don't show its ground
  Load(dataAsset_, MapDataPath, &RLevelMap::data_);
  Load(treeAsset_, MapQuadTreePath, &RLevelMap::tree_);
}

void RLevelMap::CheckConfigLoadDone() {
  LUA_METHOD(CheckConfigLoadDone);
  // Runs after each load, in whichever order they end: the first call finds the other asset still
  // none and stops. The map may also have been disabled meanwhile.
  if (!IsEnable() || !data_ || !tree_ || data_->TerrainPrefabName.empty()) return;
  LoadQuadTree(tree_);
  CreateGo(data_->TerrainPrefabName);
}

// A level's number may be that of a block, whose scenery it doesn't share.
void RLevelMap::LoadQuadTree(const Ref<MapQuadTree>& mapQuadTree) {
  LUA_METHOD(LoadQuadTree, mapQuadTree);
  mapQuadTree->MapNum = -1;
  RMap::LoadQuadTree(mapQuadTree);
}

void RLevelMap::OnMapLoaded() {
  LUA_METHOD(OnMapLoaded);
  Target()->object()->setName("Level" + std::to_string(ID()));
  if (data_->IsHideTerrain && terrainRender_) terrainRender_->setEnabled(false);
  LoadActors();
  // LoadActors can end with the map disabled, and then the base class must not hear that it is
  // loaded.
  if (IsEnable()) RMap::OnMapLoaded();
}

void RLevelMap::LoadActors() {
  LUA_METHOD(LoadActors);
  constexpr engine::Rect everywhere{-1e6f, -1e6f, 2e6f, 2e6f};
  std::vector<int> indexes;
  mapQuadTree_->GetBodiesAndGuids(everywhere, indexes, false);
  for (int index : indexes) {
    if (!IsEnable()) return;  // who heard of an empty place has closed the level
    Ref<MapSTreeBody> body = mapQuadTree_->GetBodyByIndex(index);
    if (!body || body->isUnUse || lastViewBodies_.contains(body->GUIDHash)) continue;
    // Recorded before loading, because LoadMapActor may call out to code that closes the level,
    // and Disable has to find this body.
    lastViewBodies_[body->GUIDHash] = body;
    LoadMapActor(body);
  }
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

bool RLevelMap::LoadMapActor(Ref<MapSTreeBody> body) {
  LUA_METHOD(LoadMapActor, body);
  const ActorData& data = body->AData;
  if (data.IsEmpty) {
    LoadEmptyMapActorDirectly(body);
    return true;
  }
  Ref<MapActorInfo> kind = KindOf(data);
  if (!kind) {
    Logger::LogError("Map" + std::to_string(ID()) +
                     "can't find actor:" + std::to_string(data.MapActorIdx) + " from MapActor");
    return false;
  }
  if (body->QuadTreeIgnore()) return false;
  // False also covers a body that already had its actor. Such an actor still gets its fog flag and
  // level of detail set below; only a missing one ends the work.
  bool isNew = SpwanActor(body, kind);
  if (!body->MTActor) return false;
  body->MTActor->IsFogHide = false;  // levels have no fog
  body->MTActor->AdjustCurLod();
  return isNew;
}

bool RLevelMap::IsHighProrityEmptyMapActor(const Ref<MapSTreeBody>& body) const {
  LUA_METHOD(IsHighProrityEmptyMapActor, body);
  return body->AData.IsEmpty;
}

engine::Vec3 RLevelMap::ToWorld(engine::Vec3 position) const {
  LUA_METHOD(ToWorld, position);
  return LogicActor()->GetCurPosition() + position;
}

void RLevelMap::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  // The map is emptied before the first deletion, so the loop walks its own copy and nothing done
  // by DeleteMapActor can disturb it.
  for (const auto& [hash, body] : std::exchange(lastViewBodies_, {})) DeleteMapActor(body);
  dataAsset_.Release();
  treeAsset_.Release();
  data_ = none;
  tree_ = none;
  RMap::Disable();
}

}  // namespace client
