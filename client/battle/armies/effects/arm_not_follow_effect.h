#pragma once
#include "client/battle/armies/effects/arm_effect_base.h"

namespace client {

// An effect that stays where it was put, also when its army has gone. Values: its seconds (0 or
// less: no end), and a point on the ground. Without a point it is put where the army stands.
class ArmNotFollowEffect : public ArmEffectBase {
 public:
  void TakeValues(const Args& parms) override;
  void ReShowEffectData() override;
  void ResLoadBack() override;
  void ShowArmEffect() override;
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ArmNotFollowEffect, (ArmEffectBase), (), (), ())

 private:
  void HideWithArmy();

  float currTime_ = 0, allTime_ = -1;
  engine::Vec3 startPos_;
  bool isHidden_ = false;
};

}  // namespace client
