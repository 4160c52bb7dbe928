/*
 * Keeps the castles of the world as pairs of a logic castle and its view, found by uid and taken
 * from two pools. SpawnCastle finds or makes a pair. DeleteCastle only hides the castle and puts
 * its uid into waitDelete_, from which Tick removes a few at a time. Tick drives the logic
 * castles; Update drives the views, tells the rules who came into sight and left it, and shows the
 * look that all castles follow. Made sets up the roots and listeners, Start must follow on each
 * visit to the world, and Destroy clears everything.
 */
#include "client/castles/castle_manager.h"

#include "client/battle/armies/arrival.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/held_news.h"
#include "client/core/lua_data_interface.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/base/turn.h"
#include "engine/scene/scene.h"

namespace client {

LUA_EXPOSE(LodChangeStates);
LUA_EXPOSE(CastleManager::DeleteCastleInfo);

using engine::SceneObject;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;
using Msg = GameDefine::MapMsg;

namespace {

constexpr int64_t withoutTitle = 999;  // uid of a castle of the rules' own
// The first is the number of titles that RefreshCastleTitle tells before it waits a frame, the
// second the most castles that one ProcessDeleteCastle removes.
constexpr int toldInFrame = GameDefine::MAX_PROCESS_CASLTE_COUNT_ONEFRAME, deletedInFrame = 6;
constexpr float idleLife = 60;  // seconds until an unused castle is given up

void TellTitle(const Ref<LCastle>& castle, bool shows) {
  castle->SendMessage(static_cast<int>(Msg::TITLE_STATE), {shows});
}

}  // namespace

void CastleManager::Made() {
  LUA_METHOD(Made);
  // Remove hangs the models of castles deleted with tempScene below this faraway object.
  constexpr Vec3 farAway{99999, 99999, 99999};
  root_ = engine::createObject("RCastle")->transform();
  Ref<SceneObject> kept = engine::createKept("UnUserCastlePool");
  kept->transform()->setPosition(farAway);
  keptRoot_ = kept->transform();

  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::OnCameraLodChange, {this, &CastleManager::OnCameraLodChange});
  events->AddListener(EEventType::CameraViewChange, {this, &CastleManager::OnCameraViewChange});
  events->AddListener(EEventType::LodChange, {this, &CastleManager::OnLodChange});
  // Castles that are to go do so before their scene does.
  events->AddListener(EEventType::BEFOREUNLOADSCENE,
                      {this, [this](const auto&) { ProcessDeleteCastle(); }});

  // OnLodChange compares the camera's band with this number: if it is 5, the models grow in bands
  // 5 and 6 but not in band 4.
  replaceModelLodLv =
      LuaManager::Instance()->CallLuaFloatFunc("GetIntGlobalOption", {"lod_city_switch"});
}

// Joins the fog and the fingers, which begin anew with each visit to the world. The manager may be
// older: somebody may have asked for it before, even the rules of the last login at their end.
void CastleManager::Start() {
  LUA_METHOD(Start);
  constexpr int ofCities = 1, ofWorld = 0;  // the castles' places among those who find actors
  // The root from Made may be gone by now. Castles that are given no parent of their own hang
  // below it, so it has to be there before the first one is spawned.
  if (!root_) root_ = engine::createObject("RCastle")->transform();
  auto config = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("GlobalConfig");
  if (config) getCastleViewHalfSize_ = config.Get<Delegate<float(int)>>("GetCastleViewHalfSize");
  BigWorldInputManager::Instance()->RegisterEventModule(Ref(this), ofCities, ofWorld);
  BigworldFogManager::Instance()->OnFogChange.add({this, &CastleManager::OnFogChange});
}

Ref<LCastle> CastleManager::SpawnCastle(int64_t uid, int tid, bool isSelf, int castleType,
                                        const Ref<Transform>& parent, float scale,
                                        float scaleCollider) {
  LUA_METHOD(SpawnCastle, uid, tid, isSelf, castleType, parent, scale, scaleCollider);
  // A castle that still waits for its deletion is removed at once. Otherwise the caller would get
  // the old, hidden one, and a later Tick would take it away.
  if (const DeleteCastleInfo* info = waitDelete_.find(uid)) {
    Remove(*info);
    HeldNews::TellNow();  // the rules hear that it has gone before the new one stands
  }
  // A castle that already stands is returned as it is: the kind, scale and parent given here do
  // not reach it. It may also be one that the rules have built while they heard the news above.
  if (Ref<LCastle> known = GetLCastle(uid)) return known;
  if (scale == 0) TellDoubt("Nobody can see a castle whose scale is 0");
  Ref<LCastle> castle;
  // Spwan tells whether the pool had to make a new castle. A new one gets Start and a used one
  // Enable, in both cases after its uid, kind and sizes are set, so that either finds the values
  // of this castle and not those of the last.
  bool isNew = castles_.logicPool->Spwan(castle);
  castle->CastleId = uid;
  castle->IsSelf = isSelf;
  castle->CastleType = castleType;
  castle->cityScale = scale;
  castle->cityBoxCollider = scaleCollider;
  isNew ? castle->Start() : castle->Enable();
  castle->ID(tid);

  Ref<RCastle> view;
  // The pool of views is asked for a certain kind, unlike that of the logic castles.
  isNew = castles_.renderPool->Spwan(castleType, view);
  view->LogicActor(castle);
  view->Parent = parent ? parent : Ref<Transform>(root_);
  view->StandInParent();
  castles_.Add(uid, castle, view, castleType);  // others find the castle while the view starts
  isNew ? view->Start() : view->Enable();
  // The castle gets the current look when its turn comes in ShowChanges.
  waitShow_[uid] = true;
  return castle;
}

Ref<LCastle> CastleManager::SpawnCastle(int64_t castleId, int tabId, Vec3 pos, bool isSelf,
                                        int castleType, const Ref<Transform>& parent, float scale,
                                        float boxCollider, float visiualRadius) {
  LUA_METHOD_N(2, SpawnCastle, castleId, tabId, pos, isSelf, castleType, parent, scale, boxCollider,
               visiualRadius);
  // Has to be asked before the castle is spawned, as it is known afterwards in any case. A uid
  // whose old castle waits for deletion counts as new, since that castle is replaced.
  bool isKnown = GetLCastle(castleId) && !waitDelete_.contains(castleId);
  Ref<LCastle> castle =
      SpawnCastle(castleId, tabId, isSelf, castleType, parent, scale, boxCollider);
  castle->SetCurPosition(pos, static_cast<bool>(parent));
  if (!isKnown) Arrive(castleId, false);
  // Castles with a uid up to LocalCastles get no title and block no ground.
  if (castleId <= LocalCastles) return castle;
  TellTitle(castle, true);
  UpdateCastleBlock(castle->WorldPlace(), castleId, visiualRadius);
  return castle;
}

void CastleManager::UpdateCastleBlock(Vec3 pos, int64_t castleId, float visiualRadius) {
  LUA_METHOD(UpdateCastleBlock, pos, castleId, visiualRadius);
  int tile = GameUtility::GetTileId(pos);
  // A radius of 0 stands for the map's usual radius of a castle.
  float radius = visiualRadius != 0 ? visiualRadius : MapConfigManager::Instance()->CaslteRadius;
  if (Ref<RCastle> view = GetRCastle(castleId)) {
    // The old ground is freed while the view still knows its tile and radius. With the new values
    // written first, the old ground would stay blocked.
    FreeTile(view);
    view->TileId = tile;
    view->tileRadius = radius;
  }
  MapManager::Instance()->SetActorBlockFlag(tile, radius, true);
}

// Gives scenery back the ground that a castle has blocked. Castles so near that they share some of
// it go on blocking theirs.
void CastleManager::FreeTile(const Ref<RCastle>& view) {
  LUA_METHOD(FreeTile, view);
  // The view forgets its tile first. A second call then does nothing, and the loop below passes
  // over this view if it is still among the living, as it is when UpdateCastleBlock moves it.
  int tile = std::exchange(view->TileId, RCastle::NoTile);
  auto maps = MapManager::InstanceIfAlive();
  if (tile == RCastle::NoTile || !maps) return;
  maps->SetActorBlockFlag(tile, view->tileRadius, false);
  float side = MapConfigManager::Instance()->LogicSize;
  for (const auto& [uid, other] : castles_.alive) {
    const RCastle& neighbour = *other.render;
    if (neighbour.TileId == RCastle::NoTile) continue;
    Vec2 way = GameUtility::GetTileWorldPos(neighbour.TileId) - GameUtility::GetTileWorldPos(tile);
    // Each axis is tested by itself. Radii of 3 and 2 and a tile side of 1 reach 6: a neighbour 5
    // away on one axis and 6 on the other blocks its ground again, one that is 7 away on either
    // does not.
    float reach = view->tileRadius + neighbour.tileRadius + side;
    if (std::abs(way.x) > reach || std::abs(way.y) > reach) continue;
    maps->SetActorBlockFlag(neighbour.TileId, neighbour.tileRadius, true);
  }
}

// The castle vanishes from sight at once and is removed later. A second call for the same uid
// changes nothing, not even tempScene. A uid without a castle is listed too, so the rules still
// hear that it has gone.
void CastleManager::DeleteCastle(int64_t uid, bool tempScene) {
  LUA_METHOD(DeleteCastle, uid, tempScene);
  if (waitDelete_.contains(uid)) return;
  if (Ref<LCastle> castle = GetLCastle(uid)) castle->SetCastleVisible(false);
  waitDelete_[uid] = {uid, tempScene};
}

void CastleManager::ProcessDeleteCastle() {
  LUA_METHOD(ProcessDeleteCastle);
  int left = deletedInFrame;
  // Walks a copy, as Remove erases from waitDelete_ and the rules may change it while they hear of
  // a castle. With ten castles waiting, left falls from 6 to 0 over the first six, and the seventh
  // ends the loop, so four stay for the next call.
  for (const auto& [uid, info] : OrderedMap(waitDelete_)) {
    if (left-- == 0) return;
    engine::OwnTurn turn;
    // Castles that the rules have built anew meanwhile stay.
    if (waitDelete_.contains(uid)) Remove(info);
  }
}

// Does the same as ProcessDeleteCastle, but for all waiting castles at once.
void CastleManager::DeleteCastleImmediate() {
  LUA_METHOD(DeleteCastleImmediate);
  for (const auto& [uid, info] : OrderedMap(waitDelete_)) {
    engine::OwnTurn turn;
    if (waitDelete_.contains(uid)) Remove(info);
  }
}

// Takes the info by value, because SpawnCastle passes the entry of waitDelete_ itself, which the
// erase below destroys.
void CastleManager::Remove(DeleteCastleInfo info) {
  LUA_METHOD(Remove, info);
  const auto& [uid, tempScene] = info;
  waitDelete_.erase(uid);
  Ref<LCastle> castle = GetLCastle(uid);
  if (castle) castle->ResetState();  // a finger may still drag troops out of the castle
  if (Ref<RCastle> view = GetRCastle(uid)) {
    TellTitle(castle, false);
    if (tempScene && view->Target()) view->Target()->setParent(keptRoot_);
    // From here on castles_ no longer knows the pair. The view is still held by this method, which
    // needs its tile to free the ground.
    castles_.Delete(uid);
    FreeTile(view);
    GameSettings::RebakeBigWorldLand();
  }
  TellRules(LuaEventKey::CastleDelFromWorld, {uid});
}

// Deletes all castles without a word to the rules.
void CastleManager::ClearAllCastle() {
  LUA_METHOD(ClearAllCastle);
  waitDelete_.clear();
  std::vector<Ref<RCastle>> views;
  for (const auto& [uid, castle] : castles_.alive) {
    views.push_back(castle.render);
    castles_.Delete(uid);
  }
  // The ground is freed after all pairs are gone. Inside the loop above, FreeTile would find
  // neighbours that still stand and block their shared ground again.
  for (const Ref<RCastle>& view : views) FreeTile(view);
  ClearCachePool();
}

void CastleManager::ClearCachePool() {
  LUA_METHOD(ClearCachePool);
  castles_.Destroy();
}

Ref<LCastle> CastleManager::GetLCastle(int64_t uid) const {
  LUA_METHOD(GetLCastle, uid);
  return castles_.Find(uid);
}
Ref<RCastle> CastleManager::GetRCastle(int64_t uid) const {
  LUA_METHOD(GetRCastle, uid);
  return castles_.FindView(uid);
}

OrderedMap<int64_t, Ref<LCastle>> CastleManager::GetAllCaslte() const {
  LUA_METHOD(GetAllCaslte);
  OrderedMap<int64_t, Ref<LCastle>> all;
  for (const auto& [uid, castle] : castles_.alive) all[uid] = castle.logic;
  return all;
}

Vec3 CastleManager::GetCastleWorldPos(int64_t uid) const {
  LUA_METHOD(GetCastleWorldPos, uid);
  Ref<RCastle> view = GetRCastle(uid);
  // A castle that is missing or whose model is not ready yet gives a default place, so callers
  // can't tell it from a castle that stands there.
  if (!view || !view->IsResReady()) return {};
  return view->Target()->position();
}

float CastleManager::GetCastleViewHalfSize(int castleType) const {
  LUA_METHOD(GetCastleViewHalfSize, castleType);
  return LuaDataInterface::AnswerOf("GetCastleViewHalfSize",
                                    [&] { return getCastleViewHalfSize_(castleType); });
}

bool CastleManager::IsCastleInGameViewPort(int64_t uid) const {
  LUA_METHOD(IsCastleInGameViewPort, uid);
  return IsCastleInViewPort(uid);
}
bool CastleManager::IsCastleInViewPort(int64_t uid) const {
  LUA_METHOD(IsCastleInViewPort, uid);
  Ref<LCastle> castle = GetLCastle(uid);
  return castle && castle->IsCastleInViewPort();
}

bool CastleManager::GameViewPortContainsCastle() const {
  LUA_METHOD(GameViewPortContainsCastle);
  Ref<CameraManager> cameras = CameraManager::Instance();
  for (const auto& [uid, castle] : castles_.alive) {
    // Tests the place of the castle as a single point, without regard to its size.
    if (cameras->IsInViewRect(castle.logic->WorldPlace())) return true;
  }
  return false;
}

// Gives the squared distance from the ground in the middle of the screen to the nearest castle of
// the kind PlayersCity, or -1 if there is none. A city 3 away on one axis of the ground and 4 on
// the other gives 25. Whether the city is in view is not asked.
float CastleManager::MinsqrDistanceInViewPort() const {
  LUA_METHOD(MinsqrDistanceInViewPort);
  float nearest = -1;
  Vec3 center = GameUtility::ScreenCenterToTerrainPos();
  for (const auto& [uid, castle] : castles_.alive) {
    if (castle.logic->CastleType != PlayersCity) continue;
    float distance = GameUtility::SqrDistance(center, castle.logic->WorldPlace());
    if (nearest < 0 || distance < nearest) nearest = distance;
  }
  return nearest;
}

engine::Routine CastleManager::RefreshCastleTitle() {
  LUA_ROUTINE(RefreshCastleTitle);
  int told = 0;
  for (const auto& [uid, castle] : castles_.alive) {
    if (uid == withoutTitle) continue;
    TellTitle(castle.logic, true);
    // Counts told titles, so the castle that is skipped above does not use up a place in the
    // frame.
    if (++told % toldInFrame == 0) co_await engine::nextFrame();
  }
}

void CastleManager::SetBuildingHit(int64_t uid) {
  LUA_METHOD(SetBuildingHit, uid);
  Ref<LCastle> castle = GetLCastle(uid);
  // A castle without a city, or a city without its main building, lets the hit pass without
  // effect.
  Ref<CityBuildingBuilder> city = castle ? castle->GetCityBuilder() : none;
  Ref<LCityBuilding> building = city ? city->mainBuilding() : none;
  constexpr float flash = 0.1f;  // seconds that a hit building flashes
  if (building) building->OnBuildingHit(true, flash, false);
}

// Answers what a finger hits: the castle itself, or a fixed building of the player's own city.
bool CastleManager::OnCast(const Ref<SceneObject>& go, Out<Ref<LActor>> castActor) {
  LUA_METHOD(OnCast, go, castActor);
  castActor = none;
  if (!go) return false;
  if (auto hit = castles_.Hit(go)) {
    castActor = hit->logic;
    return true;
  }
  for (const auto& [uid, castle] : castles_.alive) {
    if (castle.logic->IsSelf && castle.logic->OnCheckCityCast(go, castActor)) return true;
  }
  return false;
}

// Goes through the hits twice, once for castles and once for other actors. Without bRayCastAll the
// first match wins and index is its position in go; with it all matches are gathered and index
// ends as 0, or as -1 if there are none. The list should come in empty, since the answer depends
// on whether it holds anything at the end.
bool CastleManager::OnCastArrar(const std::vector<Ref<SceneObject>>& go,
                                std::vector<Ref<LActor>>& outActorList, Out<int> index,
                                Vec3 worldPos, bool bRayCastAll) {
  LUA_METHOD(OnCastArrar, go, outActorList, index, worldPos, bRayCastAll);
  // A castle reaches around its gate and towers, which come first while they can be tapped.
  bool inCity = IsLowOverCity();
  // Low over a city this gives false, then true, so other actors come before castles; from higher
  // up it gives true, then false.
  for (bool wantsCastles : {!inCity, inCity}) {
    for (size_t i = 0; i < go.size(); ++i) {
      Ref<LActor> actor;
      if (!OnCast(go[i], actor) || wantsCastles != static_cast<bool>(refCast<LCastle>(actor))) {
        continue;
      }
      outActorList.push_back(actor);
      index = static_cast<int>(i);
      if (!bRayCastAll) return true;
    }
  }
  index = outActorList.empty() ? -1 : 0;
  return !outActorList.empty();
}

void CastleManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [uid, castle] : castles_.alive) {
    engine::guarded("CastleManager", [&] { castle.logic->Tick(deltaTime); });
  }
  ProcessDeleteCastle();
  if (!deadlines_.isOver(deltaTime)) return;
  // At second 200 the limit is 140, so what has lain unused in the pools since before then is
  // given up. deadlines_ keeps this from happening in each frame.
  castles_.logicPool->CheckDeadLineElement(engine::Time::now() - idleLife);
  castles_.renderPool->CheckDeadLineElement(engine::Time::now() - idleLife);
}

void CastleManager::Update() {
  LUA_METHOD(Update);
  for (const auto& [uid, castle] : castles_.alive) castle.render->Update();
  // hasNewPlaces_ is cleared only when the castles are really looked at, so the question stays
  // open while another camera than the world's is in use and is asked again in later frames.
  if (hasNewPlaces_) TellWhoCameAndLeft();
  ShowChanges();
  CheckPlacing();
}

void CastleManager::Destroy() {
  LUA_METHOD(Destroy);
  waitShow_.clear();  // ends the routines that wait for castles
  untold_.clear();
  // The fog manager may have ended before this one, and then there is nothing to leave.
  if (auto fog = BigworldFogManager::InstanceIfAlive()) {
    fog->OnFogChange.remove({this, &CastleManager::OnFogChange});
  }
  ClearAllCastle();
  for (const Weak<Transform>& root : {root_, keptRoot_}) {
    // Either root may already be gone, hence the check before it is destroyed.
    if (root) engine::destroy(root->object());
  }
}

}  // namespace client

// These explicit instantiations put the members of both base templates for CastleManager into this
// translation unit.
template class client::ManagerBase<client::CastleManager>;
template class client::ModuleManager<client::CastleManager>;
