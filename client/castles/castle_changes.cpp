// What all castles follow, and how it reaches them.
#include "client/castles/castle_manager.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/detail_camera.h"
#include "client/world/fog/bigworld_fog_manager.h"

namespace client {

CastleLook CastleManager::WantedLook() const {
  LUA_METHOD(WantedLook);
  bool isNear = IsSeenFromNear();
  return {GetCastleCityState() <= static_cast<int>(LodChangeStates::LeMaxExpandCity),
          isNear ? 0 : cityExpandProcess,
          CalReplaceScale(isNear ? 0 : curCameraFov, 1),
          bBanBuildingLight,
          bPlaceFortressModel,
          bPlaceFortressModel ? fogChanges_ : 0,
          !isNear};
}

// Lets all castles wait for their turn when their look has changed. Those that have waited before
// stay at the front, also while the camera goes on.
void CastleManager::NoteChanges() {
  LUA_METHOD(NoteChanges);
  CastleLook look = WantedLook();
  if (std::exchange(look_, look) != look) AllWait();
}
void CastleManager::AllWait() {
  LUA_METHOD(AllWait);
  for (const auto& [uid, castle] : castles_.alive) {
    if (castle.logic->isShowing()) waitShow_[uid] = true;
  }
}

void CastleManager::ShowChanges() {
  LUA_METHOD(ShowChanges);
  NoteChanges();
  if (std::exchange(turnsFrame_, engine::Time::frame()) != engine::Time::frame()) {
    turnsLeft_ = GameDefine::MAX_PROCESS_CASLTE_COUNT_ONEFRAME;
  }
  for (const auto& [uid, waits] : waitShow_) {
    if (turnsLeft_ == 0) return;
    waitShow_.erase(uid);
    const auto* castle = castles_.alive.find(uid);
    if (castle && castle->logic->isShowing() && castle->render->Follow(look_)) --turnsLeft_;
  }
}

engine::Routine CastleManager::ExpandCastleProcess(float process) {
  LUA_ROUTINE(ExpandCastleProcess, process);
  cityExpandProcess = process;
  ShowChanges();
  while (!waitShow_.empty()) co_await engine::nextFrame();
}

engine::Routine CastleManager::NotifyBuildingEnterCity(bool enterWorld) {
  LUA_ROUTINE(NotifyBuildingEnterCity, enterWorld);
  if (enterWorld == WantedLook().isCity) {
    citylodStates = static_cast<int>(enterWorld ? LodChangeStates::LeReplaceModel
                                                : LodChangeStates::LeMaxExpandCity);
  }
  ShowChanges();
  while (!waitShow_.empty()) co_await engine::nextFrame();
}

// Sizes the models that stand for castles, as the rules may have given single ones another size.
engine::Routine CastleManager::ScaleReplaceCastle() {
  LUA_ROUTINE(ScaleReplaceCastle);
  for (const auto& [uid, castle] : castles_.alive) castle.logic->ScaleReplaceCastleByUid();
  co_return;
}

engine::Routine CastleManager::BanCastleLight(bool banLight) {
  LUA_ROUTINE(BanCastleLight, banLight);
  bBanBuildingLight = banLight;
  ShowChanges();
  while (!waitShow_.empty()) co_await engine::nextFrame();
}

engine::Routine CastleManager::EnterCastlePlaceModel(bool enter) {
  LUA_ROUTINE(EnterCastlePlaceModel, enter);
  bPlaceFortressModel = enter;
  ShowChanges();
  while (!waitShow_.empty()) co_await engine::nextFrame();
}

// Castles that come into view and leave it

void CastleManager::OnCameraViewChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraViewChange, msg);
  hasNewPlaces_ = true;
  if (!look_.isWatched) AllWait();
  TellWhoCameAndLeft();
}
void CastleManager::OnFogChange(engine::Rect area, bool isClear) {
  LUA_METHOD(OnFogChange, area, isClear);
  ++fogChanges_;
  LookAtPlaces();
}
void CastleManager::LookAtPlaces() {
  LUA_METHOD(LookAtPlaces);
  hasNewPlaces_ = true;
}

// The rules show and hide the castles: they get the uids of those that came, 0, and of those that
// left. That happens once a frame, and waits while something else than the world is seen.
void CastleManager::TellWhoCameAndLeft() {
  LUA_METHOD(TellWhoCameAndLeft);
  int frame = engine::Time::frame();
  if (frame == lastViewChange_) return;
  if (CameraManager::Instance()->GetCurCameraEnum() != CamEnum::BIGWORLD) return;
  lastViewChange_ = frame;
  hasNewPlaces_ = false;
  std::vector<int64_t> came, left;
  for (const auto& [uid, pair] : castles_.alive) {
    LCastle& castle = *pair.logic;
    bool isSeen = castle.IsCastleInViewPort() && !castle.IsInFog();
    if (isSeen == castle.isShowing()) continue;
    if (castle.bPlacing() || castle.bTransfer() || waitDelete_.contains(uid)) continue;
    (isSeen ? came : left).push_back(uid);
  }
  if (came.empty() && left.empty()) return;
  std::vector<int64_t> states(came.rbegin(), came.rend());
  states.push_back(0);
  states.insert(states.end(), left.begin(), left.end());
  LuaTable change = LuaManager::Instance()->CreateNewLuaTable();
  change.Set("states", states);
  TellRules(LuaEventKey::CASTLEVISIBLE, {change});
}

}  // namespace client
