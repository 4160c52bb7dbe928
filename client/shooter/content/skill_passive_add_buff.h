#pragma once
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Offers a skill's buffs to everybody. Those without an end also reach who comes later.
void OfferBuffs(const BaseSkillObj& skill);

// Offers its buffs, and is over.
class SkillPassiveAddBuff : public BaseSkillObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(SkillPassiveAddBuff, (BaseSkillObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
