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
  // Once the clip is over, unless it plays another by then.
  void After(AnimType clip, void (FlySoldier::*next)());
  void Land();
  void Fly();

  AnimType lastPlay_ = AnimType::None;  // as last asked for
};

}  // namespace client
