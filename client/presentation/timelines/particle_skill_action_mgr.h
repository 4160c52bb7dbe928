#pragma once
#include "client/presentation/timelines/base_skill_action_mgr.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(ParticleSkillType, Enter, Exit, Skill1, Skill2, Skill3, Skill4, Skill5,
                        Skill6, Skill7, MAX)

// How particles come and go. They have nothing to do in between, so `finishPlayIdle` doesn't count.
class ParticleSkillActionMgr : public BaseSkillActionMgr {
 public:
  void PlayEnter(const Delegate<void()>& allPlayFinshCb, bool finishPlayIdle);
  void PlayExit(const Delegate<void()>& allPlayFinshCb, bool finishPlayIdle);
  BOOST_DESCRIBE_CLASS(ParticleSkillActionMgr, (BaseSkillActionMgr), (), (), ())
};

}  // namespace client
