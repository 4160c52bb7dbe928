#pragma once
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Offers a skill's buffs to everybody. Buffs without an end also reach characters that come later.
void OfferBuffs(const BaseSkillObj& skill);

// A passive skill: offers its buffs, and is over.
class SkillPassiveAddBuff : public BaseSkillObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(SkillPassiveAddBuff, (BaseSkillObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
