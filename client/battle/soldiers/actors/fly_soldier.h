#pragma once
#include "client/battle/soldiers/actors/turning_soldier.h"

namespace client {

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
