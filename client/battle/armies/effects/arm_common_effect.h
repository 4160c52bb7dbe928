#pragma once
#include "client/battle/armies/effects/arm_effect_base.h"

namespace client {

// An effect that goes with its army for some seconds, or until it is closed. Values:
// the seconds (negative: no end), and the degrees by which the model is turned.
class ArmCommonEffect : public ArmEffectBase {
 public:
  void SetEffectData(int64_t uid, const std::string& path, float scale, const Args& parms) override;
  void ReShowEffectData() override;
  void ResLoadBack() override;
  void ShowArmEffect() override;
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ArmCommonEffect, (ArmEffectBase), (), (), ())

 private:
  float currTime_ = 0, closeTime_ = -1;
  float angleY_ = 0;
  engine::Vec3 rest_;  // the rotation in degrees with which the model was made
};

}  // namespace client
