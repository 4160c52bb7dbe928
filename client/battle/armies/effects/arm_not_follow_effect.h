#pragma once
#include "client/battle/armies/effects/arm_effect_base.h"

namespace client {

// Stays where it was put, also when its army has gone. Values: its seconds (not above 0: no end), and a point
// on the ground; without one it is put where the army stands.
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
