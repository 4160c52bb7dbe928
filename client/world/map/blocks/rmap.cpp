/*
 * Gives a block of the map its ground, water and bodies, and takes them back when it ends.
 * CreateGo sets either an empty node or a loaded terrain as the target; OnMapLoaded then queues
 * the water and calls those who wait, and OnMapTerrainLoaded follows for a real terrain only.
 * Bodies wait at the tree manager's until DelayLoadMapActor is called, and DeleteMapActor undoes
 * whichever stage they have reached. Empty places get no actor: they are recorded by name and
 * announced to the rules. Disable resets the state so that the block can be loaded anew.
 */
#include "client/world/map/blocks/rmap.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/pools/node_object_manager.h"
#include "client/core/threads/loom.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/map/trees/map_anim_tree_actor.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

// Gives an actor back, unless the world's end has taken it before.
void GiveBack(const Ref<MapTreeActor>& actor) {
  Ref<MapTreeManager> trees = MapTreeManager::InstanceIfAlive();
  if (actor && trees) trees->DeleteTree(actor->MapActorId, actor);
}

}  // namespace

RMap::RMap() { LUA_CONSTRUCTOR(RMap); }
RMap::RMap(int id, const Ref<LActor>& logic) : RActor(id, logic) {
  LUA_CONSTRUCTOR_N(2, RMap, id, logic);
}

void RMap::Start() {
  LUA_METHOD(Start);
  RActor::Start();
  LoadRes();
}

// Does nothing here. Start calls it, so a kind of map that overrides it decides what is loaded.
void RMap::LoadRes() { LUA_METHOD(LoadRes); }
void RMap::LoadTerrain() { LUA_METHOD(LoadTerrain); }

void RMap::LoadQuadTree(const Ref<MapQuadTree>& mapQuadTree) {
  LUA_METHOD(LoadQuadTree, mapQuadTree);
  // A missing tree leaves the present one in place.
  if (!mapQuadTree) return Logger::LogError(std::to_string(ID()) + "not find QuadTree");
  mapQuadTree->Deserialize(0);
  mapQuadTree_ = mapQuadTree;
}

// Ground of the map

void RMap::CreateGo(const std::string& prefabName) {
  LUA_METHOD(CreateGo, prefabName);
  // With pages shown, an empty node is ground enough: the map counts as loaded, but its terrain
  // doesn't, so terrain handlers go on waiting.
  if (!IsIgnoreVTTerrain && MapVTTerrainManager::Instance()->IsActive()) {
    SetTarget(NodeObjectManager::Instance()->Spawn()->transform());
    OnMapLoaded();
    return;
  }
  // A terrain that is held already isn't asked for twice.
  if (terrain_) return;
  std::string path = GameDefine::PREFAB_PATH + prefabName;
  terrain_.LoadUnpaced(path, this, [this, path](const Ref<engine::Template>& model) {
    return TerrainArrived(path, model);
  });
}

bool RMap::TerrainArrived(const std::string& path, const Ref<engine::Template>& model) {
  LUA_METHOD(TerrainArrived, path, model);
  Ref<engine::SceneObject> ground = engine::copy(model);
  if (!ground) {
    StayBare();
    return false;
  }
  IsValidMap = true;
  SetTarget(ground->transform());
  terrainRender_ = ground->inChildren<engine::MeshRenderer>(true);
  auto parts = ground->allInChildren<engine::MeshRenderer>(true);
  terrainParts_.assign(parts.begin(), parts.end());
  if (terrainRender_) {
    // Has to follow SetTarget, which sets the general terrain layer; the renderer's own layer
    // replaces it here.
    defaultLayer_ = terrainRender_->object()->layer();
  } else {
    // Only logged: the ground stays in use and the handlers are still called.
    Logger::LogError("RMap.CreateGo load " + path + " not find meshRender");
  }
  // Kept for the comparison after OnMapLoaded. A handler that calls Disable clears the target, and
  // without the check isTerrainLoaded_ would be set again on a map that has ended.
  Ref<Transform> place = ground->transform();
  OnMapLoaded();
  // Whoever heard of the ground may have unloaded the map.
  if (place && Target() == place) OnMapTerrainLoaded();
  return true;
}

void RMap::StayBare() {
  LUA_METHOD(StayBare);
  IsValidMap = false;
  isBare_ = true;
  // Taken out before the terrain handlers run. If one of them ends the map, Disable finds this
  // list empty and doesn't call the same handlers a second time.
  auto waiting = std::exchange(OnMapLoadedListener, {});
  int id = ID();
  // Marks the terrain as loaded although none came, so that later handlers are answered at once.
  // IsValidMap is what tells the two cases apart.
  OnMapTerrainLoaded();
  waiting(id);
}

void RMap::SetTarget(const Ref<Transform>& target) {
  LUA_METHOD(SetTarget, target);
  // Closes the ground that the map had before, such as the empty node that a terrain now replaces.
  if (Ref<Transform> old = Target()) NodeObjectManager::Instance()->Close(old->object());
  if (Parent) target->setParent(Parent);
  target->setPosition(LogicActor()->GetCurPosition());
  target->setRotation(engine::Quat::identity);
  target->setLocalScale(Vec3::one);
  defaultLayer_ = engine::Layers::number(GameDefine::TERRIAN_LAYER);
  target->object()->setLayer(defaultLayer_);
  Target(target);
}

void RMap::WorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
  Target()->setPosition(postion);
}

void RMap::OnMapLoaded() {
  LUA_METHOD(OnMapLoaded);
  GenerateFullMapWater();
  // The list is emptied before the calls, so a handler runs once even if another one loads or ends
  // the map meanwhile.
  std::exchange(OnMapLoadedListener, {})(ID());
}
void RMap::OnMapTerrainLoaded() {
  LUA_METHOD(OnMapTerrainLoaded);
  // Set before the calls, so that a handler registered from within one of them is answered at once
  // and not left in a list.
  isTerrainLoaded_ = true;
  std::exchange(OnMapTerrainLoadedListener, {})(ID());
}

bool RMap::IsSettled() const {
  LUA_METHOD(IsSettled);
  return IsResReady() || isBare_;
}
void RMap::RegisterLoadedHandler(const Delegate<void(int mapId)>& handler) {
  LUA_METHOD(RegisterLoadedHandler, handler);
  if (IsSettled()) return handler(ID());
  OnMapLoadedListener.add(handler);
}
void RMap::RegisterTerrainLoadedHandler(const Delegate<void(int mapId)>& handler) {
  LUA_METHOD(RegisterTerrainLoadedHandler, handler);
  if (isTerrainLoaded_) return handler(ID());
  OnMapTerrainLoadedListener.add(handler);
}

float RMap::GetPriorityDelay() const {
  LUA_METHOD(GetPriorityDelay);
  // The nearest block, of rank 0, doesn't wait. With a step of 0.4 seconds, a block of rank 0.5
  // waits 0.2.
  return LoadPriority * GameDefine::MapUpdateViewDelayDelta;
}

// Water

void RMap::GenerateFullMapWater() {
  LUA_METHOD(GenerateFullMapWater);
  // Set when the water is queued, not when it is made. OnMapLoaded can run twice, for an empty
  // node and then for a terrain, and must not queue it twice.
  if (std::exchange(isWaterAllLoaded_, true)) return;
  Loom::QueueOnMainThread({this, &RMap::DelayCreateWarterAction},
                          LoadPriority * GameDefine::WaterSpwanDelayDelta);
}

void RMap::DelayCreateWarterAction() {
  LUA_METHOD(DelayCreateWarterAction);
  Ref<MapQuadTree> tree = mapConfigData_ ? mapConfigData_->QuadTree : mapQuadTree_;
  // The map may have ended since this was queued. It may also have started again and queued a
  // second call, which then finds the water made.
  if (!IsEnable() || !tree || !waterActors_.empty()) return;
  for (const ActorData& water : tree->WaterActors) {
    Ref<MapActorInfo> kind = KindOf(water);
    if (!kind) continue;
    Ref<MapTreeActor> actor;
    MapTreeManager::Instance()->SpwanTree(kind->Id, kind->PrefabName, false, actor, false);
    if (!actor) continue;
    waterActors_.push_back(actor);
    actor->MapActorTypeName = kind->ATypeName;
    actor->MapActorId = kind->Id;
    actor->SetTargetName("Map" + std::to_string(ID()) + "FullWater");
    // The stored height is dropped: water at (12, 3, 40) is placed at (12, 0, 40) on the map and
    // then converted to the world.
    actor->SetPosition(ToWorld({water.Position.x, 0, water.Position.z}), false);
    actor->SetRotation(water.Rotation);
    actor->SetLocalScale(water.Scale);
    // The actor may have served elsewhere before, so the flag is set explicitly.
    actor->IsFogHide = false;
    actor->AdjustCurLod();
  }
}

Vec3 RMap::ToWorld(Vec3 position) const {
  LUA_METHOD(ToWorld, position);
  return GameUtility::ConvertMapLocalPosToWorldPos(ID(), position);
}

// Bodies that stand on the map

Ref<MapActorInfo> RMap::KindOf(const ActorData& data) const {
  LUA_METHOD(KindOf, data);
  Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
  // None while there is no table of kinds. Callers test the result, since an index may also be
  // unknown.
  return kinds ? kinds->GetMapActorInfoById(data.MapActorIdx) : none;
}

// Needs a kind that isn't none. The result says whether the actor is new, so false can mean a
// reused actor as well as none; body->MTActor tells which.
bool RMap::SpwanActor(const Ref<MapSTreeBody>& body, const Ref<MapActorInfo>& kind) {
  LUA_METHOD(SpwanActor, body, kind);
  const ActorData& data = body->AData;
  Vec3 place = ToWorld(data.Position);
  Ref<MapTreeActor> actor;
  bool isNew = MapTreeManager::Instance()->SpwanTree(data.MapActorIdx, kind->PrefabName,
                                                     kind->IsAnimActor, actor, false);
  if (!actor) return false;
  actor->MapActorTypeName = kind->ATypeName;
  actor->MapActorId = data.MapActorIdx;
  body->MTActor = actor;
  // An animated actor is told where it starts and doesn't get the stored rotation.
  if (auto animal = refCast<MapAnimTreeActor>(actor)) {
    animal->SetSpwanPosition(place);
  } else {
    actor->SetRotation(data.Rotation);
  }
  actor->SetPosition(place, false);
  actor->SetLocalScale(data.Scale);
  return isNew;
}

bool RMap::LoadMapActor(Ref<MapSTreeBody> body) {
  LUA_METHOD(LoadMapActor, body);
  // An empty place isn't stored with its place in the world, which decides when its turn comes.
  if (body->AData.IsEmpty) {
    Vec3 place = ToWorld(body->AData.Position);
    body->Position = {place.x, place.z};
  }
  // The method is virtual, so the turn goes to the override of the actual kind of map. True means
  // only that the body is waiting.
  MapTreeManager::Instance()->EnqueueSpawnMapActorList(body, {this, &RMap::DelayLoadMapActor});
  return true;
}

bool RMap::DelayLoadMapActor(Ref<MapSTreeBody> body) {
  LUA_METHOD(DelayLoadMapActor, body);
  // Returns false for a body that needs an actor, which tells an override to go on and make one.
  if (!IsEnable() || body->isUnUse || !body->AData.IsEmpty) return false;
  // A place that is known already counts as dealt with, but isn't announced again.
  if (RecordEmptyActor(body)) {
    const std::string& name = body->AData.UserData;
    MapManager::Instance()->AppendEmptyEvent(LuaEventKey::EmptyActorSpwans, name,
                                             emptyActorDatas_[name].Position);
  }
  return true;
}

void RMap::DeleteMapActor(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(DeleteMapActor, body);
  // A body still in this map's own queue has neither an actor nor a place in the tree manager's
  // queue, so taking it out is enough.
  if (!body || spwanTreeBodyList_.erase(body->GUIDHash)) return;
  if (Ref<MapTreeManager> trees = MapTreeManager::InstanceIfAlive()) {
    // Otherwise its turn would still come, and it would get an actor after leaving the view.
    trees->DequeueSpawnMapActorList(body);
  }
  // The body lets go of its actor before that is given back, so it can't reach one that serves
  // another body.
  if (!body->AData.IsEmpty) return GiveBack(std::exchange(body->MTActor, none));
  const std::string& name = body->AData.UserData;
  const GameDefine::EmptyActorData* known = emptyActorDatas_.find(name);
  // A place that was never recorded was never announced, so the rules don't hear of its end
  // either.
  if (!known) return;
  // Copied first, because known points into the map that the next line erases from.
  Vec3 position = known->Position;
  emptyActorDatas_.erase(name);
  // The same test as on loading, so a place announced directly also ends directly, and the others
  // go through the map manager both times.
  if (IsHighProrityEmptyMapActor(body)) {
    TellRules(LuaEventKey::EmptyActorDelete, {name});
  } else if (Ref<MapManager> maps = MapManager::InstanceIfAlive()) {
    maps->AppendEmptyEvent(LuaEventKey::EmptyActorDeletes, name, position);
  }
}

bool RMap::RecordEmptyActor(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(RecordEmptyActor, body);
  const ActorData& data = body->AData;
  // The name is the key: of two bodies with the same UserData, the first one is recorded and the
  // second one changes nothing.
  if (emptyActorDatas_.contains(data.UserData)) return false;
  emptyActorDatas_[data.UserData] = {.UserData = data.UserData, .Position = ToWorld(data.Position)};
  return true;
}

bool RMap::IsHighProrityEmptyMapActor(const Ref<MapSTreeBody>& body) const {
  LUA_METHOD(IsHighProrityEmptyMapActor, body);
  if (!body->AData.IsEmpty) return false;
  std::optional<int> priority = MapManager::PriorityOf(body->AData.UserData);
  // A lower number is more urgent, and the limit itself counts: with a limit of 2, priority 2 is
  // urgent and 3 isn't. A name without a priority isn't urgent.
  return priority && *priority <= GameDefine::EmptySpawnPriorityInMap;
}

void RMap::LoadEmptyMapActorDirectly(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(LoadEmptyMapActorDirectly, body);
  // Recording comes last in the test, so nothing is noted for a map that is off, and before the
  // rules are told, so they can already ask for the place.
  if (!IsEnable() || !body->AData.IsEmpty || !RecordEmptyActor(body)) return;
  const std::string& name = body->AData.UserData;
  TellRules(LuaEventKey::EmptyActorSpwan, {name, emptyActorDatas_[name].Position});
}

std::optional<GameDefine::EmptyActorData> RMap::GetEmptyActorData(
    const std::string& userData) const {
  LUA_METHOD(GetEmptyActorData, userData);
  const GameDefine::EmptyActorData* found = emptyActorDatas_.find(userData);
  if (!found) return std::nullopt;
  // Hands out a copy, which stays valid when the place is erased later.
  return *found;
}

// Ends the map. Who still waits is called with this block's id: the map may soon show another one.
void RMap::Disable() {
  LUA_METHOD(Disable);
  // A second call changes nothing and calls nobody.
  if (!IsEnable()) return;
  if (Ref<Transform> ground = Target()) NodeObjectManager::Instance()->Close(ground->object());
  Target(none);
  terrainRender_ = none;
  for (const Ref<MapTreeActor>& water : std::exchange(waterActors_, {})) GiveBack(water);
  terrain_.Release();
  mapConfigData_ = none;
  mapQuadTree_ = none;
  spwanTreeBodyList_.clear();
  // With these flags still set, a restarted map would make no water and would answer new handlers
  // before its ground had come.
  isWaterAllLoaded_ = isTerrainLoaded_ = isBare_ = IsIgnoreVTTerrain = false;
  LoadPriority = 0;
  ClearHandlers();  // the logic map may get another partner
  RActor::Disable();

  int id = ID();
  auto loaded = std::exchange(OnMapLoadedListener, {});
  // Holds the handlers and the id by value and not the map, so it works even if the map is gone or
  // has another id by then.
  Loom::QueueOnMainThread([loaded, id]() mutable { loaded(id); });
  // Comes last, when all state is reset, because these handlers run at once and may start the map
  // again.
  std::exchange(OnMapTerrainLoadedListener, {})(id);
}

}  // namespace client
