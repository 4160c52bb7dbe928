#pragma once
#include "client/battle/soldiers/actors/soldier.h"

namespace client {

// Turns as a whole, and attacks once it faces its enemy.
class TurningSoldier : public Soldier {
 public:
  virtual bool IsFightTurn() const = 0;  // it turns to the enemy, not with its army
  void PlayAttack() override;
  void UpdateMoveDir(engine::Vec3 dir) override;
  void FightLogicTick() override;
  BOOST_DESCRIBE_CLASS(TurningSoldier, (Soldier), (), (), ())

 protected:
  virtual void Attack() = 0;  // the enemy that it faces

  AnimType lastPlay_ = AnimType::None;  // as last asked for
};

}  // namespace client
