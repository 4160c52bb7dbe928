#pragma once
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Puts a tower where it was aimed at.
class SkillTower : public BaseSkillObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(SkillTower, (BaseSkillObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
