/*
 * Gives city figures and buildings their idling and a small range of actions, all played by number
 * through the base class's PlayModelSkill. Switching the object on starts the idling if bAwakeIdle
 * is set. Numbers from outside pass through IsAction first, so that they can't start idling, death
 * or movement timelines.
 */
#include "client/presentation/timelines/motion_actor_skill_acton_mgr.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {

LUA_EXPOSE(MotionSkillType);

namespace {

bool IsAction(int index) {
  constexpr int first = static_cast<int>(MotionSkillType::skillA);
  constexpr int last = static_cast<int>(MotionSkillType::skillC);
  return index >= first && index <= last;
}

}  // namespace

void MotionActorSkillActonMgr::onEnable() {
  LUA_METHOD(onEnable);
  // The base class goes first, so that whoever waits for an action hears of its end.
  BaseSkillActionMgr::onEnable();
  if (bAwakeIdle) PlayShow(none);
}

void MotionActorSkillActonMgr::PlayShow(const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayShow, finishCb);
  PlayModelSkill(static_cast<int>(MotionSkillType::idle), none, none, true, none);
}

void MotionActorSkillActonMgr::PlayIdle(const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayIdle, preparePlayCb);
  // A hidden object is left alone; onEnable starts the idling once it is switched on, if
  // bAwakeIdle is set.
  if (object()->activeInHierarchy()) PlayShow(none);
}

void MotionActorSkillActonMgr::PlayIdleA() {
  LUA_METHOD(PlayIdleA);
  PlayModelSkill(static_cast<int>(MotionSkillType::idleA), none, none, true, none);
}

bool MotionActorSkillActonMgr::HasAction(int index) {
  LUA_METHOD(HasAction, index);
  // The range is checked first, so an existing timeline for 0 or 4 still doesn't count as an
  // action.
  return IsAction(index) && IsHaveSkill(index);
}

void MotionActorSkillActonMgr::PlaySkillIndex(int index, const Delegate<void()>& allPlayFinshCb,
                                              bool finishPlayIdle) {
  LUA_METHOD(PlaySkillIndex, index, allPlayFinshCb, finishPlayIdle);
  if (!IsAction(index)) return;
  PlayModelSkill(index, allPlayFinshCb, none, finishPlayIdle, none);
}

REGISTER_TYPE(MotionActorSkillActonMgr);

}  // namespace client
