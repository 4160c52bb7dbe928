#pragma once
#include "client/shooter/content/base_buff_obj.h"

namespace client::Vorn::ShootingGame {

// Items that work at once. Each is a buff of a moment.

// Clears the field: all enemies die, bosses are hurt.
class ShootRoguelikeItem4 : public BaseBuffObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeItem4, (BaseBuffObj), (), (), ())
};

// Draws in all experience that lies around.
class ShootRoguelikeItem5 : public BaseBuffObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeItem5, (BaseBuffObj), (), (), ())
};

// Heals a share of the hit points.
class ShootRoguelikeItem6 : public BaseBuffObj {
 public:
  void DoStart() override;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeItem6, (BaseBuffObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
