#pragma once
#include "client/presentation/timelines/base_skill_action_mgr.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(MotionSkillType, idle, skillA, skillB, skillC, death, run, runStart, runEnd,
                        idleA, walk, idleB, MAX)

// The actions of buildings and of people in the city.
class MotionActorSkillActonMgr : public BaseSkillActionMgr {
 public:
  void PlayShow(const Delegate<void()>& finishCb);
  void PlayIdle(const Delegate<void()>& preparePlayCb) override;
  void PlayIdleA();
  // Actions have the numbers 1 to 3; any other number plays nothing.
  bool HasAction(int index);
  void PlaySkillIndex(int index, const Delegate<void()>& allPlayFinshCb, bool finishPlayIdle);

  bool bAwakeIdle = true;  // idles whenever the object is switched on
  BOOST_DESCRIBE_CLASS(MotionActorSkillActonMgr, (BaseSkillActionMgr), (bAwakeIdle), (), ())

 protected:
  void onEnable() override;
};

}  // namespace client
