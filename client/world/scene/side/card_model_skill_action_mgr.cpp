/*
 * Plays the actions of a card's unit by handing the whole job to the base class.
 */
#include "client/world/scene/side/card_model_skill_action_mgr.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(CardModelActionType);

void CardModelSkillActionMgr::PlayCardSkill(int skillType, const Delegate<void()>& allPlayFinshCb,
                                            const Delegate<void()>& preparePlayCb,
                                            const Delegate<void(float)>& updatePlayCb) {
  LUA_METHOD(PlayCardSkill, skillType, allPlayFinshCb, preparePlayCb, updatePlayCb);
  // The fixed false is a choice that callers of PlayCardSkill don't get; the three callbacks pass
  // through unchanged.
  PlayModelSkill(skillType, allPlayFinshCb, preparePlayCb, false, updatePlayCb);
}

REGISTER_TYPE(CardModelSkillActionMgr);

}  // namespace client
