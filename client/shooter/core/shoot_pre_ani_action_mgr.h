#pragma once
#include "client/battle/soldiers/timelines/base_skill_action_mgr.h"

namespace client::Vorn::ShootingGame {

enum class ShootPreAniType { idle, SkillA, death, born, MAX };
BOOST_DESCRIBE_ENUM(ShootPreAniType, idle, SkillA, death, born, MAX)

// Shows a model's performance again and again while the model is active.
class ShootPreAniActionMgr : public BaseSkillActionMgr {
 public:
  void PlayShow(const Delegate<void()>& finishCb);
  void PlayIdle(const Delegate<void()>& preparePlayCb) override;
  void PlaySkillIndex(int index, const Delegate<void()>& allPlayFinshCb, bool finishPlayIdle);

  bool bAwakeIdle = true;  // from its beginning
  BOOST_DESCRIBE_CLASS(ShootPreAniActionMgr, (BaseSkillActionMgr), (bAwakeIdle), (), ())

 protected:
  void wake() override;

 private:
  bool hasBegun_ = false;
};

}  // namespace client::Vorn::ShootingGame
