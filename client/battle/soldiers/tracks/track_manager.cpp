/*
 * Keeps one TrackJob for each kind of footprint that has been left so far and passes frames,
 * clearing and the end on to them. Nothing happens until Start has run with a quality that allows
 * footprints: before that the two lookups answer None and 0, and SpwanTrack leaves nothing. The
 * lookups ask the Lua rules on the first question about a kind of soldier and answer from their
 * maps afterwards. A change of quality starts or ends the whole manager.
 */
#include "client/battle/soldiers/tracks/track_manager.h"

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/render/quality/game_quality.h"

namespace client {

// A call while started changes nothing, so the jobs and the known soldier types survive a change
// between two qualities that both allow footprints. Without the table GlobalConfig,
// isTrackAvailable_ stays empty and SpwanTrack lets all kinds through.
void TrackManager::Start() {
  LUA_METHOD(Start);
  if (isStart_ || !GameQuality::Instance()->IsTrackAvailable()) return;
  isStart_ = true;
  auto rules = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("GlobalConfig");
  if (rules) isTrackAvailable_ = rules.Get<Delegate<bool(int)>>("IsTrackAvailable");
}

void TrackManager::OnGameQualityChange() {
  LUA_METHOD(OnGameQualityChange);
  GameQuality::Instance()->IsTrackAvailable() ? Start() : Destroy();
  // Also needed when the manager stays started: the rules are then asked for the delays anew,
  // while soldierTrackTypes_ stays until Destroy.
  spwanDelays_.clear();
}

void TrackManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [type, track] : tracks_) track->Tick(deltaTime);
}
void TrackManager::Update() {
  LUA_METHOD(Update);
  for (const auto& [type, track] : tracks_) track->Update();
}

void TrackManager::Destroy() {
  LUA_METHOD(Destroy);
  if (!isStart_) return;
  isStart_ = false;
  // tracks_ is emptied before the first job ends, so whatever that sets off finds no job here, and
  // the loop walks a map of its own.
  for (const auto& [type, track] : std::exchange(tracks_, {})) track->Destroy();
  spwanDelays_.clear();
  soldierTrackTypes_.clear();
  isTrackAvailable_ = none;
}

TrackType TrackManager::GetTrackTypeBySoldierType(int soldierType) {
  LUA_METHOD(GetTrackTypeBySoldierType, soldierType);
  if (!isStart_) return TrackType::None;
  auto known = soldierTrackTypes_.find(soldierType);
  if (known != soldierTrackTypes_.end()) return known->second;
  // The rules answer with the number of a TrackType: 1 becomes Human, 7 becomes CityGuide.
  auto type = static_cast<TrackType>(LuaManager::Instance()->CallLuaIntFunc(
      "GlobalConfig.GetTrackTypeBySoldierType", {soldierType}));
  return soldierTrackTypes_[soldierType] = type;
}

float TrackManager::GetSpwanTrackDelay(int soldierType) {
  LUA_METHOD(GetSpwanTrackDelay, soldierType);
  if (!isStart_) return 0;
  auto known = spwanDelays_.find(soldierType);
  if (known != spwanDelays_.end()) return known->second;
  float delay =
      LuaManager::Instance()->CallLuaFloatFunc("GlobalConfig.GetTrackSwapnDelay", {soldierType});
  return spwanDelays_[soldierType] = delay;
}

void TrackManager::SpwanTrack(int type, engine::Vec3 position, engine::Quat rotation) {
  LUA_METHOD(SpwanTrack, type, position, rotation);
  // The quality is asked for each footprint, so none is left between a change of quality and the
  // call that ends the manager.
  if (!isStart_ || !GameQuality::Instance()->IsTrackAvailable()) return;
  if (isTrackAvailable_ && !isTrackAvailable_(type)) return;
  auto kind = static_cast<TrackType>(type);
  // The first footprint of a kind makes its job. The job enters tracks_ only after isStart_ has
  // been looked at again, as it would otherwise stay behind in a manager whose Destroy has already
  // run.
  const Ref<TrackJob>* known = tracks_.find(kind);
  Ref<TrackJob> track = known ? *known : New<TrackJob>(kind);  // making a TrackJob asks the rules
  if (!isStart_) return track->Destroy();                      // the rules have ended this manager
  if (!known) tracks_[kind] = track;
  track->Spwan(position, rotation);
}

void TrackManager::ChangeGlobalScale(float scale) {
  LUA_METHOD(ChangeGlobalScale, scale);
  // The scale is static, so it counts for jobs of all kinds, also for those made later, and
  // Destroy leaves it as it is.
  TrackJob::GlobalScale = scale;
}

void TrackManager::ClearAll() {
  LUA_METHOD(ClearAll);
  // The jobs stay in tracks_, so the next footprint of a kind needs no new one.
  for (const auto& [type, track] : tracks_) track->Clear();
}

}  // namespace client

template class client::ManagerBase<client::TrackManager>;
