#pragma once
#include "client/battle/soldiers/actors/soldier.h"

namespace client {

// Turns as a whole, and attacks once it faces its enemy.
class BodySoldier : public Soldier {
 public:
  BodySoldier();

  bool IsFightTurn() const;  // it turns to the enemy, not with its army
  void PlayIdle() override;
  void PlayWalk() override;
  void PlayAttack() override;
  void UpdateMoveDir(engine::Vec3 dir) override;
  void FightLogicTick() override;
  BOOST_DESCRIBE_CLASS(BodySoldier, (Soldier), (), (), ())

 private:
  AnimType lastPlay_ = AnimType::Idle;  // as last asked for
};

}  // namespace client
