/*
 * Takes requests to play the idle action or a skill, but the bodies only pass the arguments to
 * LUA_METHOD, so by themselves they call none of the callbacks.
 */
#include "client/battle/soldiers/timelines/base_skill_action_mgr.h"

namespace client {

void BaseSkillActionMgr::PlayIdle(const Delegate<void()>& preparePlayCb) {
  LUA_METHOD(PlayIdle, preparePlayCb);
}

void BaseSkillActionMgr::PlayModelSkill(int skillType, const Delegate<void()>& allPlayFinshCb,
                                        const Delegate<void()>& preparePlayCb, bool finishPlayIdle,
                                        const Delegate<void(float)>& updatePlayCb) {
  LUA_METHOD(PlayModelSkill, skillType, allPlayFinshCb, preparePlayCb, finishPlayIdle,
             updatePlayCb);
}

}  // namespace client
