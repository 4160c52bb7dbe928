#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"

#include "engine/base/record.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(ShootPreAniType);

void ShootPreAniActionMgr::onEnable() {
  LUA_METHOD(onEnable);
  BaseSkillActionMgr::onEnable();
  if (bAwakeIdle) PlayShow({});
}
void ShootPreAniActionMgr::onDisable() {
  LUA_METHOD(onDisable);
  std::exchange(finished_, {})();
}

void ShootPreAniActionMgr::PlayShow(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayShow, finishCb);
  PlaySkillIndex(show_, finishCb, true);
}
void ShootPreAniActionMgr::KeepPlaying(int index) {
  LUA_METHOD(KeepPlaying, index);
  show_ = IsHaveSkill(index) ? index : 0;
  PlayShow({});
}

void ShootPreAniActionMgr::PlayIdle(const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayIdle, preparePlayCb);
  if (!running()) return;
  BaseSkillActionMgr::PlayIdle(preparePlayCb);
  PlayShow({});  // goes back to the repeated action
}

void ShootPreAniActionMgr::PlaySkillIndex(int index, const Delegate<void()>& allPlayFinshCb,
                                          bool finishPlayIdle) {
  LUA_METHOD(PlaySkillIndex, index, allPlayFinshCb, finishPlayIdle);
  Delegate<void()> before = std::exchange(finished_, allPlayFinshCb);
  PlayModelSkill(index, {this, [this] { std::exchange(finished_, {})(); }}, {}, finishPlayIdle, {});
  // The end of an action is never told when a part of the model has neither this nor the idle one,
  // so it counts as over at once.
  bool ends = running() && std::ranges::all_of(skillPlayers, [index](const auto& player) {
                return player->IsHaveSkill(index) || player->IsHaveSkill(0);
              });
  if (!ends) std::exchange(finished_, {})();
  before();
}

REGISTER_TYPE(ShootPreAniActionMgr);

}  // namespace client::Vorn::ShootingGame
