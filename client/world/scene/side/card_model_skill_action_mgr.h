#pragma once
#include "client/presentation/timelines/base_skill_action_mgr.h"

namespace client {

enum class CardModelActionType {
  None = -1,
  idle,
  run,
  attack,
  skillA,
  skillB,
  hit,
  hitA,
  death,
  born,
  walk,
  MAX
};
BOOST_DESCRIBE_ENUM(CardModelActionType, None, idle, run, attack, skillA, skillB, hit, hitA, death,
                    born, walk, MAX)

// The actions of a card's unit. It stays in the last pose of each.
class CardModelSkillActionMgr : public BaseSkillActionMgr {
 public:
  // Plays an action; `skillType` is a CardModelActionType.
  void PlayCardSkill(int skillType, const Delegate<void()>& allPlayFinshCb,
                     const Delegate<void()>& preparePlayCb,
                     const Delegate<void(float)>& updatePlayCb);
  BOOST_DESCRIBE_CLASS(CardModelSkillActionMgr, (BaseSkillActionMgr), (), (), ())
};

}  // namespace client
