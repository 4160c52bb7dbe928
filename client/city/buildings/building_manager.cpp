/*
 * Makes, pools and takes down the buildings and walls of cities, finds the building under a
 * finger, and lends out the one node that marks a selected building. A building is a pair: a logic
 * actor with its data and a render actor that shows it, both under one uid. The logic actor is
 * registered first and gets its view later in the same call, so code that may run in between has
 * to reckon with a missing view. Render actors and walls are pooled by model path, and must go
 * back under the kind they were taken from.
 */
#include "client/city/buildings/building_manager.h"

#include <algorithm>

#include "client/city/buildings/rcity_building.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Transform;
using engine::Vec2i;
using engine::Vec3;
using TelmToolkit::TelmGFXPlayer;

namespace {

constexpr float longestIdle = 60;  // seconds until an unused building or wall is given up
constexpr Vec3 nowhere{99999, 99999, 99999};

// The path "wall/a" gives "wall/a/True" in the player's own city and "wall/a/False" elsewhere, so
// the two sorts never share unused walls.
std::string WallKey(const std::string& modelPath, bool own) {
  return modelPath + (own ? "/True" : "/False");
}

}  // namespace

void BuildingManager::Made() {
  LUA_METHOD(Made);
  constexpr int ofCities = 0, notOfTheWorld = -1;
  BigWorldInputManager::Instance()->RegisterEventModule(Ref(this), ofCities, notOfTheWorld);

  // This root must stand before the selected node's asset is asked for, since the node is made
  // below it as soon as the asset arrives.
  Ref<SceneObject> idle = engine::createKept("UnUserBuildingPool");
  idle->transform()->setPosition(nowhere);
  cacheUnUserPool_ = idle->transform();
  // Loaded at once, because each new render actor needs a copy of this template. The selected node
  // may come later: until then BorrowSelectedNode answers false.
  cityNode_ = cityNodeAsset_.LoadNow<engine::Template>(GameDefine::CITYBUILD_NODE);
  auto arrived = [this](const Ref<engine::Template>& source) {
    selectedSource_ = source;
    MakeSelectedNode();
    return static_cast<bool>(source);
  };
  selectedAsset_.Load(GameDefine::CITYBUILD_SELECTED_NODE, this, arrived);
  ReadRules();
}

// Buildings

Ref<LCityBuilding> BuildingManager::SpwanCityBuilding(
    const Ref<CityBakeDelegate>& cityBakeDelegate, int64_t cityUid, int64_t uid, int configId,
    bool isMainBuild, int model_id, Vec2i buildsize, bool isMyCity, const Ref<Transform>& CityRoot,
    const Ref<CityBuildingDelegate>& builder, int buildIndex, int buildType, bool isPlaceFinish,
    bool formatGrid, bool autoPlace, bool onlyHD) {
  // The steps are: ask the rules about the model, fill in the data, register the uid without a
  // view, settle the shape and model, and last make the view. Only the shape's step may change
  // modelId, so the view has to come after it.
  LUA_METHOD(SpwanCityBuilding, cityBakeDelegate, cityUid, uid, configId, isMainBuild, model_id,
             buildsize, isMyCity, CityRoot, builder, buildIndex, buildType, isPlaceFinish,
             formatGrid, autoPlace, onlyHD);
  CacheModelConf(model_id);  // the rules may build and take down while they are asked
  // This look comes after the rules were asked, since they may have made a building with this uid
  // in the meantime.
  if (Ref<LCityBuilding> known = buildings_.Find(uid)) return known;
  if (isMainBuild && buildsize.x < 1) TellSlip("Nobody sees a main building that covers no cells");
  Ref<LCityBuilding> building;
  // Logic actors are pooled without a kind, so an unused one may have been any building before.
  // That is why each field is set again.
  bool isNew = buildings_.logicPool->Spwan(building);
  building->cityUid = cityUid;
  building->uniqueId = uid;
  building->confId = configId;
  building->buildingSize = buildsize;
  building->modelId = model_id;
  building->cityBuilderDelegate = builder;
  building->worldCityTrans = CityRoot;
  building->buildType = buildType;
  building->isMainBuilding = isMainBuild;
  building->isMySelf = isMyCity;
  building->isPlaceFinish = isPlaceFinish;
  building->formatGrid = formatGrid;
  building->autoPlace = autoPlace;
  building->bOnlyHD = onlyHD;
  // The building is known from here on: its neighbours' new shapes and its own model reach the
  // rules, which may ask for it.
  buildings_.Add(uid, building, none);
  // Tick and Update call each living building's render without asking whether there is one. So
  // this block either ends with a view or forgets the uid.
  try {
    building->ChangeBuildingIndex(buildIndex, false);
    CacheModelConf(building->modelId);  // a road tile has chosen another model by now
    building->cityBakeDelegate = cityBakeDelegate;
    isNew ? building->Start() : building->Enable();
    Ref<RCityBuilding> render = SpawnRender(building);
    // A building that can't show is there all the same: the rules can take it down again.
    engine::guarded("the look of a new building", [&] { render->Enable(); });
  } catch (...) {
    // A half-made building would stop all others in each frame.
    if (!buildings_.FindView(uid)) buildings_.alive.erase(uid);
    // The caller hears of the error in both cases. A building that has its view already stays
    // known, and can be deleted as usual.
    throw;
  }
  building->SetBoxColliderVisible(isMyCity);
  return building;
}

Ref<RCityBuilding> BuildingManager::SpawnRender(const Ref<LCityBuilding>& building) {
  LUA_METHOD(SpawnRender, building);
  std::string key = GetModelPath(building->modelId, true);
  Ref<RCityBuilding> render;
  buildings_.renderPool->Spwan(key, render);
  // The actor is new, or its node went with its city.
  if (!render->Target()) render->CreateCityNode(cityNode_);
  render->LogicActor(building);
  // Replaces the entry without a view that SpwanCityBuilding has made. The key is stored with the
  // pair, so that the render actor finds its way back even if the rules give the model another
  // path later.
  buildings_.Add(building->uniqueId, building, render, key);
  return render;
}

void BuildingManager::DeleteCityBuilding(int64_t uid) {
  LUA_METHOD(DeleteCityBuilding, uid);
  // A building without a view is still being made.
  if (buildings_.FindView(uid)) buildings_.Delete(uid);
}

void BuildingManager::ChangeBuildingUniquieId(int64_t originId, int64_t newUid) {
  LUA_METHOD(ChangeBuildingUniquieId, originId, newUid);
  buildings_.ChangeUid(originId, newUid);
}

Ref<RCityBuilding> BuildingManager::GetRBuilding(int64_t uid) const {
  // Answers none for an unknown uid, and also for a building that is still being made.
  LUA_METHOD(GetRBuilding, uid);
  return buildings_.FindView(uid);
}

// The actor leaves the kind under which it was taken, not that of the old model's path, which the
// rules may have changed since.
void BuildingManager::MoveRCityBuildingPool(const std::string& oldModelSkin,
                                            const Ref<RCityBuilding>& ractor,
                                            const std::string& newModelSkin) {
  LUA_METHOD(MoveRCityBuildingPool, oldModelSkin, ractor, newModelSkin);
  // The actor is found by identity, and oldModelSkin has no part in the choice. If it was taken as
  // "house1" and the rules now say "house2", it still leaves "house1".
  for (auto& [uid, pair] : buildings_.alive) {
    if (pair.render != ractor) continue;
    buildings_.renderPool->MoveActorPool(pair.kind, ractor, newModelSkin);
    // The stored kind must change together with the pool, or the actor would later be returned
    // under a kind that it has left.
    pair.kind = newModelSkin;
  }
}

// Walls

Ref<WallActor> BuildingManager::SpawnCityWall(
    const Ref<CityBakeDelegate>& cityBakeDelegate, const Ref<Transform>& cityRoot, int64_t cityUId,
    int citySpace, int64_t wallUid, int wallConfId, int wallModelId, bool selfPlayerCity,
    int64_t towerUid, int towerConfId, bool isplayer,
    const Delegate<void(Ref<WallActor>)>& spwanWallFinish) {
  // Unlike buildings, living walls are in no map by uid here: the caller keeps the wall and hands
  // it back through DelCityWall.
  LUA_METHOD(SpawnCityWall, cityBakeDelegate, cityRoot, cityUId, citySpace, wallUid, wallConfId,
             wallModelId, selfPlayerCity, towerUid, towerConfId, isplayer, spwanWallFinish);
  CacheModelConf(wallModelId);
  Ref<WallActor> wall;
  bool isNew = wallPool_->Spwan(WallKey(GetModelPath(wallModelId, true), selfPlayerCity), wall);
  wall->SetData(cityRoot, cityUId, citySpace, wallUid, wallConfId, wallModelId, isplayer,
                spwanWallFinish);
  // For other cities towerUid and towerConfId have no effect.
  if (selfPlayerCity) wall->SetTowerData(towerUid, towerConfId);
  wall->cityBaker = cityBakeDelegate;
  isNew ? wall->Start() : wall->Enable();
  return wall;
}

void BuildingManager::DelCityWall(const Ref<WallActor>& wallActor) {
  LUA_METHOD(DelCityWall, wallActor);
  if (!wallActor) return;
  // The key is built before Disable, which might reset the fields it is made of. It must equal the
  // key of the spawn, or the wall would wait among those of another kind.
  std::string key = WallKey(wallActor->wallModelPath, wallActor->bSelfPlayerCity);
  wallActor->Disable();
  wallPool_->Close(key, wallActor);
}

// Buildings under a finger

bool BuildingManager::OnCast(const Ref<SceneObject>& go, Out<Ref<LActor>> castLCityBuild) {
  LUA_METHOD(OnCast, go, castLCityBuild);
  castLCityBuild = none;
  // The collider of a building is as flat as its ground. A model that towers over it may have one of its own.
  auto hit = buildings_.Hit(go);
  // Climbs from the part that was hit to the nearest ancestor that belongs to a building, and
  // gives up at the top of the scene. Without an object there is nothing to climb.
  for (auto part = go ? go->transform()->parent() : none; part && !hit; part = part->parent()) {
    hit = buildings_.Hit(part->object());
  }
  // The search doesn't go on above a building that is hidden or can't be cast; the answer is then
  // false and castLCityBuild stays none.
  if (!hit || !hit->logic->isShowing || !hit->render->isBuildingCanCast()) return false;
  castLCityBuild = hit->logic;
  return true;
}

bool BuildingManager::OnCastArrar(const std::vector<Ref<SceneObject>>& go,
                                  std::vector<Ref<LActor>>& outActorList, Out<int> index,
                                  Vec3 worldPos, bool bRayCastAll) {
  // With bRayCastAll every building that was hit is gathered once, and index stays 0. Otherwise
  // one is chosen: the first hit, unless a later one is just being placed. Of ground, A, B and a
  // placed C, the answer is C with index 3; without C it is A with index 1.
  LUA_METHOD(OnCastArrar, go, outActorList, index, worldPos, bRayCastAll);
  index = 0;
  Ref<LActor> first;
  for (size_t i = 0; i < go.size(); ++i) {
    Ref<LActor> hit;
    if (!OnCast(go[i], hit)) continue;
    if (bRayCastAll) {
      // Several objects may belong to one building, as OnCast climbs to it from any of its parts.
      if (std::ranges::find(outActorList, hit) == outActorList.end()) outActorList.push_back(hit);
      continue;
    }
    bool placing = refCast<LCityBuilding>(hit)->buildingState() == BuildingState::Placing;
    if (first && !placing) continue;
    first = hit;
    index = static_cast<int>(i);
    // Nothing outranks a building that is being placed, so the rest needn't be looked at.
    if (placing) break;
  }
  if (bRayCastAll) return !outActorList.empty();
  if (first) outActorList.push_back(first);
  return static_cast<bool>(first);
}

// The node that marks the selected building

void BuildingManager::MakeSelectedNode() {
  LUA_METHOD(MakeSelectedNode);
  // The players of an earlier node went with it, and mustn't be listed beside the new ones.
  selectedPlayers_.clear();
  // The copy waits below the idle root until somebody borrows it. Without a copy the node stays
  // unset, and borrowing fails.
  Ref<SceneObject> node = engine::copy(selectedSource_, IdleRoot()->object());
  if (!node) return;
  Ref<Transform> place = node->transform();
  place->setLocalPosition({});
  selectedNode_ = place;
  if (Ref<Transform> ruler = place->find("ruler")) {
    ruler_ = ruler->object()->get<engine::MeshRenderer>();
  }
  leftArrow_ = place->find("leftArrow");
  downArrow_ = place->find("downArrow");
  rightArrow_ = place->find("rightArrow");
  upArrow_ = place->find("upArrow");
  for (const Ref<TelmGFXPlayer>& player : node->allInChildren<TelmGFXPlayer>(true)) {
    // Prepared once for each copy of the node; lending and returning only play and stop the
    // players.
    player->Init();
    selectedPlayers_.push_back(player);
  }
}

bool BuildingManager::BorrowSelectedNode(const Ref<Transform>& parent,
                                         Out<Ref<engine::MeshRenderer>> ruler,
                                         Out<Ref<Transform>> left, Out<Ref<Transform>> down,
                                         Out<Ref<Transform>> right, Out<Ref<Transform>> up) {
  LUA_METHOD(BorrowSelectedNode, parent, ruler, left, down, right, up);
  if (!selectedNode_ && selectedSource_) MakeSelectedNode();  // the last node went with its city
  ruler = ruler_;
  left = leftArrow_;
  down = downArrow_;
  right = rightArrow_;
  up = upArrow_;
  if (!selectedNode_) return false;
  // Place, turn and size are set again after the change of parent, so that nothing remains from
  // the last borrower.
  selectedNode_->setParent(parent);
  selectedNode_->setLocalPosition({});
  selectedNode_->setLocalRotation(engine::Quat::identity);
  selectedNode_->setLocalScale(Vec3::one);
  int quality = EffectMngr::Instance()->TelmEffectQuality();
  // The list holds weak references. A strong one for the length of the call keeps the player
  // alive, and is none if it has gone.
  for (const Ref<TelmGFXPlayer> player : selectedPlayers_) {
    if (player) player->Play(quality, false);
  }
  return true;
}

void BuildingManager::ReturnSelectedNode() {
  LUA_METHOD(ReturnSelectedNode);
  if (!selectedNode_) return;
  // The node goes back to the idle root before others are asked, so that it is free when one of
  // them takes it.
  selectedNode_->setParent(cacheUnUserPool_);
  selectedNode_->setLocalPosition({});
  for (const Ref<TelmGFXPlayer> player : selectedPlayers_) {
    if (player) player->Stop();
  }
  for (const auto& [uid, pair] : buildings_.alive) {  // an earlier borrower takes the ruler back
    // The first building that takes the ruler ends the search, since there is only one. A building
    // that is still being made has no render and is passed over.
    if (pair.render && pair.render->TakeRuler()) return;
  }
}

Ref<Transform> BuildingManager::IdleRoot() const {
  LUA_METHOD(IdleRoot);
  // Held weakly, so this is none once the root has been destroyed.
  return cacheUnUserPool_;
}

// Frames and end of the buildings' manager

void BuildingManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [uid, pair] : buildings_.alive) pair.render->Tick(deltaTime);
  actions->Tick();
  // Looks every 10 seconds, so an unused actor is given up 60 to about 70 seconds after it was
  // returned.
  if (deadlines_.isOver(engine::Time::delta())) CheckDeadLineActors();
}

void BuildingManager::Update() {
  LUA_METHOD(Update);
  for (const auto& [uid, pair] : buildings_.alive) pair.render->Update();
}

void BuildingManager::CheckDeadLineActors() {
  LUA_METHOD(CheckDeadLineActors);
  // At 300 seconds the limit is 240: what was put away before that goes.
  float time = engine::Time::now() - longestIdle;
  buildings_.logicPool->CheckDeadLineElement(time);
  buildings_.renderPool->CheckDeadLineElement(time);
  wallPool_->CheckDeadLineElement(time);
}

void BuildingManager::ClearCachePool() {
  LUA_METHOD(ClearCachePool);
  buildings_.Destroy();
  wallPool_->Destroy();
}

void BuildingManager::Destroy() {
  LUA_METHOD(Destroy);
  // The pools go first, while the idle root that holds their unused actors still stands.
  ClearCachePool();
  // The node may hang below a building instead of the idle root, so destroying the root alone
  // might miss it. If it went with a building just now, the weak reference is empty.
  if (selectedNode_) engine::destroy(selectedNode_->object());
  if (cacheUnUserPool_) engine::destroy(cacheUnUserPool_->object());
  // The assets are let go last, after the things that were copied from them.
  cityNodeAsset_.Release();
  selectedAsset_.Release();
}

}  // namespace client

// These lines generate the members of both base templates here. The program may hold only one such
// definition of each.
template class client::ManagerBase<client::BuildingManager>;
template class client::ModuleManager<client::BuildingManager>;
