// How castles follow the camera: from high above each is one model, further down it opens into its city.
#include "client/castles/castle_manager.h"
#include "client/castles/castle_round.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/threads/task_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"

namespace client {

using States = LodChangeStates;

namespace {

constexpr float wholeCity = 0, oneBuilding = 100;  // how far a city has gathered

void Tell(int event) { LuaEventManager::Instance()->SendSpecialEventToLua(event); }

void Run(engine::Routine routine) { TaskManager::CreateTask(std::move(routine), none); }

bool IsHiddenByFog(const LCastle& castle) {
  if (castle.CastleType >= 150 && castle.CastleType <= 158) return false;  // these show through it
  return BigworldFogManager::Instance()->CheckOccOquareFogAtWorldVec3Pos(castle.GetCurPosition());
}

}  // namespace

int CastleManager::GetCastleCityState() const {
  LUA_METHOD(GetCastleCityState);
  return citylodStates;
}

void CastleManager::OnCameraLodChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraLodChange, msg);
  OnCameraViewChange(msg);
  curCameraFov = refCast<LodChangeMessage>(msg)->CurFovVal;
  if (curCameraFov > BuildingManager::Instance()->MaxExpandCityLOD) {
    EnterWorldLook();
  } else {
    EnterCities(curCameraFov);
  }
}

void CastleManager::EnterWorldLook() {
  LUA_METHOD(EnterWorldLook);
  if (citylodStates == static_cast<int>(States::LeMinExpandCity)) {
    citylodStates = static_cast<int>(States::LeMaxExpandCity);
    Tell(LuaEventKey::shrinkCity);
  }
  if (citylodStates <= static_cast<int>(States::LeMaxExpandCity)) {
    citylodStates = static_cast<int>(States::LeReplaceModel);
    Run(NotifyBuildingEnterCity(true));
    Tell(LuaEventKey::ShrinkCityFinishToWorld);
    Run(ExpandCastleProcess(oneBuilding));
  }
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  if (!band) return;
  bool grows = replaceModelLodLv <= band->Id;
  citylodStates = static_cast<int>(grows ? States::LeScaleReplaceModel : States::LeReplaceModel);
  if (grows) Run(ScaleReplaceCastle());
}

void CastleManager::EnterCities(float fov) {
  LUA_METHOD(EnterCities, fov);
  if (citylodStates >= static_cast<int>(States::LeReplaceModel)) {
    citylodStates = static_cast<int>(States::LeMaxExpandCity);
    Run(NotifyBuildingEnterCity(false));
    Tell(LuaEventKey::WorldToExpandCity);
  }
  bool isInside = citylodStates == static_cast<int>(States::LeMinExpandCity);
  if (fov > BuildingManager::Instance()->MinExpandCityLOD) {
    citylodStates = static_cast<int>(States::LeMaxExpandCity);
    if (isInside) Tell(LuaEventKey::shrinkCity);
    UpdateCastleExpandProcess(fov);
  } else if (!isInside) {
    citylodStates = static_cast<int>(States::LeMinExpandCity);
    UpdateCastleExpandProcess(fov);
    Tell(LuaEventKey::ExpandCityFinish);
  }
}

void CastleManager::UpdateCastleExpandProcess(float fov) {
  LUA_METHOD(UpdateCastleExpandProcess, fov);
  Ref<BuildingManager> buildings = BuildingManager::Instance();
  float gathered =
      engine::inverseLerp(buildings->MinExpandCityLOD, buildings->MaxExpandCityLOD, fov);
  Run(ExpandCastleProcess(engine::lerp(wholeCity, oneBuilding, gathered)));
}

// A later pass may overtake this one: each castle gets what holds when its turn comes.
engine::Routine CastleManager::ExpandCastleProcess(float process) {
  LUA_ROUTINE(ExpandCastleProcess, process);
  cityExpandProcess = process;
  CastleRound round(castles_);
  while (Ref<LCastle> castle = round.Next()) {
    if (!castle->isShowing()) continue;
    if (auto city = castle->GetCityBuilder()) city->ExpandCity(cityExpandProcess);
    if (round.IsFrameFull()) co_await engine::nextFrame();
  }
}

engine::Routine CastleManager::NotifyBuildingEnterCity(bool enterWorld) {
  LUA_ROUTINE(NotifyBuildingEnterCity, enterWorld);
  CastleRound round(castles_);
  while (Ref<LCastle> castle = round.Next()) {
    if (!castle->isShowing()) continue;
    if (auto city = castle->GetCityBuilder()) city->ChangeCityInOutWorld(enterWorld);
    if (round.IsFrameFull()) co_await engine::nextFrame();
  }
}

engine::Routine CastleManager::ScaleReplaceCastle() {
  LUA_ROUTINE(ScaleReplaceCastle);
  CastleRound round(castles_);
  while (Ref<LCastle> castle = round.Next()) {
    if (!castle->isShowing() || !castle->bShowReplaceModel) continue;
    castle->ScaleReplaceCastleByUid();
    if (round.IsFrameFull()) co_await engine::nextFrame();
  }
}

float CastleManager::GetCurCastleReplaceScale(int castleType) const {
  LUA_METHOD(GetCurCastleReplaceScale, castleType);
  bool growsLess = castleType >= 151 && castleType <= 153;
  return CalReplaceScale(curCameraFov, growsLess ? 2 : 1);
}

float CastleManager::CalReplaceScale(float rate, float fixOffset) const {
  LUA_METHOD(CalReplaceScale, rate, fixOffset);
  constexpr float smallest = 0.7f, growth = 4.6f, way = 0.7f;
  float share = engine::inverseLerp(0, way, rate - BuildingManager::Instance()->replaceModelLOD);
  return (growth * share + smallest) / (fixOffset * share + 1);
}

// The rules show and hide the castles: they get the uids of those that came, 0, and of those that left.
void CastleManager::OnCameraViewChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraViewChange, msg);
  int frame = engine::Time::frame();
  if (frame == lastViewChange_) return;
  if (CameraManager::Instance()->GetCurCameraEnum() != CamEnum::BIGWORLD) return;
  lastViewChange_ = frame;
  std::vector<int64_t> came, left;
  for (const auto& [uid, pair] : castles_.alive) {
    LCastle& castle = *pair.logic;
    if (castle.bPlacing || castle.bTransfer) continue;
    bool isSeen = castle.IsCastleInViewPort() && !IsHiddenByFog(castle);
    if (isSeen == castle.isShowing()) continue;
    (isSeen ? came : left).push_back(uid);
  }
  if (came.empty() && left.empty()) return;
  std::vector<int64_t> states(came.rbegin(), came.rend());
  states.push_back(0);
  states.insert(states.end(), left.begin(), left.end());
  LuaTable change = LuaManager::Instance()->CreateNewLuaTable();
  change.Set("states", states);
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::CASTLEVISIBLE, {change});
}

}  // namespace client
