#pragma once
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Puts a tower where it was aimed at.
class SkillTower : public BaseSkillObj {
 public:
  void DoStart() override;
  // How many cells it takes, by one of its sizes: at least one.
  static int Cells(float size);
  BOOST_DESCRIBE_CLASS(SkillTower, (BaseSkillObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
