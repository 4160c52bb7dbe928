#pragma once
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Offers its buffs to everybody, and is over. Those without an end also reach who comes later.
class SkillPassiveAddBuff : public BaseSkillObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(SkillPassiveAddBuff, (BaseSkillObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
