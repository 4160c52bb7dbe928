#pragma once
#include "client/battle/soldiers/actors/soldier.h"

namespace client {

// Takes off before it flies, and lands before it rests.
class FlySoldier : public Soldier {
 public:
  FlySoldier();

  void Disable() override;
  void ClearRef() override;
  bool IsFightTurn() const;  // it turns to the enemy, not with its army
  void PlayIdle() override;
  void PlayWalk() override;
  void PlayAttack() override;
  void UpdateMoveDir(engine::Vec3 dir) override;
  void SetToAttack(int64_t targetUid, int targetGroup) override;
  void SetToEndAttack() override;
  void FightLogicTick() override;
  BOOST_DESCRIBE_CLASS(FlySoldier, (Soldier), (), (), ())

 private:
  // Goes on when it has taken off or landed, unless it plays another clip by then.
  void WaitFor(AnimType clip);
  void GoOn(AnimType clip);

  AnimType lastPlay_ = AnimType::None;  // as last asked for
};

}  // namespace client
