#pragma once
#include "client/presentation/timelines/base_skill_action_mgr.h"

namespace client {

enum class HeroSkillType {
  None = -1,
  idle,
  idleA,
  show,
  ue,
  ui,
  Pidle,
  Plour,
  Psmile,
  Plaugh,
  Pamaze,
  Pfear,
  Psad,
  Panger,
  MAX
};
BOOST_DESCRIBE_ENUM(HeroSkillType, None, idle, idleA, show, ue, ui, Pidle, Plour, Psmile, Plaugh,
                    Pamaze, Pfear, Psad, Panger, MAX)

// The actions of heroes. A hero who has nothing to do moves about now and then.
class HeroModelSkillActionMgr : public BaseSkillActionMgr {
 public:
  void PlayIdle(const Delegate<void()>& preparePlayCb) override;
  void PlayPureIdle(const Delegate<void()>& preparePlayCb);  // plays the same idling over and over
  void PlayShow(const Delegate<void()>& allFinishCb);
  void PlayHeroUE(const Delegate<void()>& allFinishCb);
  // Plays a HeroSkillType. The callback of an expression runs when it begins, that of
  // an action when it ends.
  void PlayHeroExpression(int index, const Delegate<void()>& cb);
  void PlayHeroActionAnim(int index, const Delegate<void()>& cb);

  int randomSkillIndex = 1;  // plays of the idling since the hero last moved about
  // Bounds of `randomRunTime`; the upper one is excluded.
  int playRandomSkillMinLimit = 2, playRandomSkillMaxLimit = 4;
  int randomRunTime = 4;  // plays of the idling until the hero moves about again
  BOOST_DESCRIBE_CLASS(HeroModelSkillActionMgr, (BaseSkillActionMgr),
                       (randomSkillIndex, playRandomSkillMinLimit, playRandomSkillMaxLimit,
                        randomRunTime),
                       (), ())

 private:
  void Play(HeroSkillType type, const Delegate<void()>& allFinishCb,
            const Delegate<void()>& preparePlayCb, bool finishPlayIdle);
};

}  // namespace client
