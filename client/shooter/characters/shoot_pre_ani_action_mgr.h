#pragma once
#include "client/presentation/timelines/base_skill_action_mgr.h"

namespace client::Vorn::ShootingGame {

BOOST_DEFINE_ENUM_CLASS(ShootPreAniType, idle, SkillA, death, born, MAX)

// Lets a model perform one action again and again while it is active.
class ShootPreAniActionMgr : public BaseSkillActionMgr {
 public:
  void PlayShow(const Delegate<void()>& finishCb);
  // Repeats this action from now on, or the idle one where the model lacks it.
  void KeepPlaying(int index);
  void PlayIdle(const Delegate<void()>& preparePlayCb) override;
  // Performs an action once. `allPlayFinshCb` is called once: at its end, or when the model is
  // hidden or does something else.
  void PlaySkillIndex(int index, const Delegate<void()>& allPlayFinshCb, bool finishPlayIdle);

  bool bAwakeIdle = true;  // performs something whenever the model is shown
  BOOST_DESCRIBE_CLASS(ShootPreAniActionMgr, (BaseSkillActionMgr), (bAwakeIdle), (), ())

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  Delegate<void()> finished_;
  int show_ = 0;
};

}  // namespace client::Vorn::ShootingGame
