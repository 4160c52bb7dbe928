#pragma once
#include "client/battle/soldiers/actors/turning_soldier.h"

namespace client {

// Infantry, and whatever moves like it.
class BodySoldier : public TurningSoldier {
 public:
  BodySoldier();

  bool IsFightTurn() const override;
  void PlayIdle() override;
  void PlayWalk() override;
  BOOST_DESCRIBE_CLASS(BodySoldier, (TurningSoldier), (), (), ())

 protected:
  void Attack() override;
};

}  // namespace client
