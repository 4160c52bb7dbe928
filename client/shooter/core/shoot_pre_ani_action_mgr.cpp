/*
 * Plays the model's skill 0 as a show and repeats it. PlayShow asks for the idle at the end, and
 * the PlayIdle override answers by starting the show again.
 */
#include "client/shooter/core/shoot_pre_ani_action_mgr.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(ShootPreAniType);
void ShootPreAniActionMgr::wake() {
  LUA_METHOD(wake);
  BaseSkillActionMgr::wake();
  // The flag is raised before PlayShow runs, so a nested wake finds it set and starts no second
  // show.
  if (bAwakeIdle && !std::exchange(hasBegun_, true)) PlayShow({});  // which wakes it, too
}

void ShootPreAniActionMgr::PlayShow(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayShow, finishCb);
  PlaySkillIndex(0, finishCb, true);
}

void ShootPreAniActionMgr::PlayIdle(const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayIdle, preparePlayCb);
  // This breaks the circle: a model inactive in the hierarchy starts no further round.
  if (!object()->activeInHierarchy()) return;
  BaseSkillActionMgr::PlayIdle(preparePlayCb);
  PlayShow({});  // which ends here again
}

void ShootPreAniActionMgr::PlaySkillIndex(int index, const Delegate<void()>& allPlayFinshCb,
                                          bool finishPlayIdle) {
  LUA_METHOD(PlaySkillIndex, index, allPlayFinshCb, finishPlayIdle);
  PlayModelSkill(index, allPlayFinshCb, {}, finishPlayIdle, {});
}

REGISTER_TYPE(ShootPreAniActionMgr);

}  // namespace client::Vorn::ShootingGame
