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

// Takes off before it flies, and lands before it rests.
class FlySoldier : public TurningSoldier {
 public:
  FlySoldier();

  void Disable() override;
  void ClearRef() override;
  bool IsFightTurn() const override;
  void PlayIdle() override;
  void PlayWalk() override;
  void SetToAttack(int64_t targetUid, int targetGroup) override;
  BOOST_DESCRIBE_CLASS(FlySoldier, (TurningSoldier), (), (), ())

 protected:
  void Attack() override;

 private:
  // Also while it lands or takes off for it.
  bool Plays(AnimType type, AnimType transition) const;
  // Goes on when it has taken off or landed, unless it is to play another clip by then.
  void WaitFor(AnimType clip);
};

}  // namespace client
