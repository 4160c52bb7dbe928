/*
 * Gives a city role a model by its path and passes requests for actions on to the player found in
 * that model. LoadRes leads to __LoadRes, which puts the model below the role's target and sets
 * skillActonMgr_. Each request first drops the former wait through EndWait, then leaves its
 * callback in clipOver_, by Await if there is a player and by TellAtEnd if not.
 */
#include "client/castles/skin_mesh_city_role.h"

#include "client/assets/awaited_assets.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/presentation/timelines/motion_actor_skill_acton_mgr.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

void SkinMeshCityRole::LoadRes(bool force) {
  LUA_METHOD(LoadRes, force);
  // The model at hand is kept if its path is still the wanted one, but the steps that follow a
  // load are taken all the same.
  if (roleTran_ && loadedSkin_ == skinMeshPrefab) return __OnAfterInstance();
  // Noted before the load, which may be over at once: __LoadRes names this path when it fails.
  loadedSkin_ = skinMeshPrefab;
  LoadNowOrLater<engine::Template>(skin_, skinMeshPrefab, this,
                                   [this](const auto& source) { __LoadRes(source); });
}

void SkinMeshCityRole::__LoadRes(const Ref<engine::Template>& source) {
  LUA_METHOD(__LoadRes, source);
  // The former model goes before the source is checked, so a failed load doesn't leave the old
  // look, unless holdTarget spares it.
  if (roleTran_ && !holdTarget) engine::destroy(roleTran_->object());
  ClearRef();
  if (!source) return Logger::LogError("nobody looks like {0}", {loadedSkin_});
  Ref<engine::Transform> model = GameUtility::InstanceNodeObject(source, target(), "model");
  roleTran_ = model;
  haveRoleObj_ = true;
  auto players = model->object()->allInChildren<MotionActorSkillActonMgr>(true);
  // Without a player the requests below still accept their callbacks, but nothing is performed.
  skillActonMgr_ = players.empty() ? none : players.front();
  if (skillActonMgr_) skillActonMgr_->bAwakeIdle = false;
  __OnAfterInstance();
}

void SkinMeshCityRole::PlayIdle() {
  LUA_METHOD(PlayIdle);
  EndWait();
  if (skillActonMgr_) skillActonMgr_->PlayIdle(none);
}
void SkinMeshCityRole::PlayWalk() {
  LUA_METHOD(PlayWalk);
  PlayAnimIndex(static_cast<int>(MotionSkillType::run), none, none, true);
}
void SkinMeshCityRole::PlayAttack() {
  LUA_METHOD(PlayAttack);
  PlayAnimIndex(static_cast<int>(MotionSkillType::skillA), none, none, true);
}
void SkinMeshCityRole::PlayRunEnd(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayRunEnd, finishCb);
  PlayAnimIndex(static_cast<int>(MotionSkillType::runEnd), finishCb, none, true);
}
void SkinMeshCityRole::PlayRunStart(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayRunStart, finishCb);
  PlayAnimIndex(static_cast<int>(MotionSkillType::runStart), finishCb, none, true);
}

void SkinMeshCityRole::PlaySkillIndex(int index, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlaySkillIndex, index, finishCb);
  EndWait();
  bool isSkill = index >= 1 && index <= 3;
  // An index of 0 or 4, say, plays nothing, and its callback is handled as if there were no model.
  if (!skillActonMgr_ || !isSkill) return TellAtEnd(AnimType::None, finishCb);
  skillActonMgr_->PlaySkillIndex(index, Await(finishCb), true);
}
void SkinMeshCityRole::PlayAnimIndex(int index, const Delegate<void()>& finishCb,
                                     const Delegate<void()>& preparePlayCb, bool finishPlayIdle) {
  LUA_METHOD(PlayAnimIndex, index, finishCb, preparePlayCb, finishPlayIdle);
  EndWait();
  if (!skillActonMgr_ || index <= 0) return TellAtEnd(AnimType::None, finishCb);
  // Await runs before the player is called, so the callback is in place even if the action ends at
  // once.
  skillActonMgr_->PlayModelSkill(index, Await(finishCb), InThisLife(this, preparePlayCb),
                                 finishPlayIdle, none);
}

// Answers what the model calls when the action that it begins now is over. The model plays on when
// its person has gone back to his pool, and then nobody is told.
SkinMeshCityRole::Told SkinMeshCityRole::Await(const Told& finishCb) {
  LUA_METHOD(Await, finishCb);
  clipOver_ = finishCb;
  performer_ = skillActonMgr_;
  // Emptied before the call, since the callback may ask for the next action and so fill clipOver_
  // again.
  return InThisLife(this, [this] { std::exchange(clipOver_, none)(); });
}

// Ends what the model performs, or the next person who gets it would go on with that.
void SkinMeshCityRole::Disable() {
  LUA_METHOD(Disable);
  CityRole::Disable();
  if (skillActonMgr_) skillActonMgr_->DestoryAllRes(false);
}
void SkinMeshCityRole::Destroy() {
  LUA_METHOD(Destroy);
  CityRole::Destroy();
  // Disable doesn't let go of the template; that waits until the role itself is destroyed.
  skin_.Release();
}

}  // namespace client
