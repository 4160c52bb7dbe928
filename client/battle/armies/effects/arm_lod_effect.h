#pragma once
#include "client/battle/armies/effects/arm_common_effect.h"

namespace client {

// The one model that stands for a far army.
class ArmLodEffect : public ArmCommonEffect {
 public:
  void ShowArmEffect() override;
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ArmLodEffect, (ArmCommonEffect), (), (), ())

 private:
  void SetScale();

  float lastScale_ = 0;
};

}  // namespace client
