/*
 * Turns a hero's idling, showing and expressions into numbered timelines, which the base class's
 * PlayModelSkill plays. Idling is a loop made of callbacks: each play gets a finish callback that
 * asks for the next one, and a counter kept between the plays decides when idleA takes the place
 * of idle.
 */
#include "client/presentation/timelines/hero_model_skill_action_mgr.h"

#include "engine/base/record.h"
#include "engine/math/random.h"

namespace client {

LUA_EXPOSE(HeroSkillType);

void HeroModelSkillActionMgr::Play(HeroSkillType type, const Delegate<void()>& allFinishCb,
                                   const Delegate<void()>& preparePlayCb, bool finishPlayIdle) {
  LUA_METHOD(Play, type, allFinishCb, preparePlayCb, finishPlayIdle);
  PlayModelSkill(static_cast<int>(type), allFinishCb, preparePlayCb, finishPlayIdle, none);
}

void HeroModelSkillActionMgr::PlayIdle(const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayIdle, preparePlayCb);
  int index = randomSkillIndex;
  // A count above randomRunTime makes this the turn of idleA. With the initial 1 and 4, the counts
  // 1 to 4 play idle and 5 plays idleA; a new limit of 2 then gives two plays of idle before the
  // next idleA.
  if (randomRunTime < index) {
    randomRunTime = engine::Random::range(playRandomSkillMinLimit, playRandomSkillMaxLimit);
    index = 0;
  }
  randomSkillIndex = index + 1;
  Delegate<void()> goOn(this, [this] {
    if (running()) PlayIdle(none);  // on a hidden hero idling would end at once, over and over
  });
  // The caller's preparePlayCb goes with the first play alone, since goOn passes none.
  Play(index == 0 ? HeroSkillType::idleA : HeroSkillType::idle, goOn, preparePlayCb, false);
}

void HeroModelSkillActionMgr::PlayPureIdle(const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayPureIdle, preparePlayCb);
  Play(HeroSkillType::idle, {this, [this] { PlayPureIdle(none); }}, preparePlayCb, false);
}

void HeroModelSkillActionMgr::PlayShow(const Delegate<void()>& allFinishCb) {
  LUA_METHOD(PlayShow, allFinishCb);
  Play(HeroSkillType::show, allFinishCb, none, true);
}

void HeroModelSkillActionMgr::PlayHeroUE(const Delegate<void()>& allFinishCb) {
  LUA_METHOD(PlayHeroUE, allFinishCb);
  Play(HeroSkillType::ue, allFinishCb, none, true);
}

void HeroModelSkillActionMgr::PlayHeroExpression(int index, const Delegate<void()>& cb) {
  LUA_METHOD(PlayHeroExpression, index, cb);
  PlayModelSkill(index, none, cb, false, none);
}

void HeroModelSkillActionMgr::PlayHeroActionAnim(int index, const Delegate<void()>& cb) {
  LUA_METHOD(PlayHeroActionAnim, index, cb);
  PlayModelSkill(index, cb, none, false, none);
}

REGISTER_TYPE(HeroModelSkillActionMgr);

}  // namespace client
