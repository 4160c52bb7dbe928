#pragma once
#include "client/battle/soldiers/actors/soldier.h"

namespace client {

// A soldier who turns as a whole, and attacks once he faces his enemy.
class TurningSoldier : public Soldier {
 public:
  virtual bool IsFightTurn() const = 0;  // the soldier turns to the enemy, not with his army
  void PlayAttack() override;
  void UpdateMoveDir(engine::Vec3 dir) override;
  void FightLogicTick() override;
  BOOST_DESCRIBE_CLASS(TurningSoldier, (Soldier), (), (), ())

 protected:
  virtual void Attack() = 0;  // attacks the enemy that the soldier faces

  AnimType lastPlay_ = AnimType::None;  // the animation asked for last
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

// A flying soldier, who takes off before he flies, and lands before he rests.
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
  // Whether the soldier plays this clip already, or the take-off or landing that leads to it.
  bool Plays(AnimType type, AnimType transition) const;
  // Waits for the end of a take-off or landing, then flies or rests, unless another
  // clip was asked for by then.
  void WaitFor(AnimType clip);
};

}  // namespace client
