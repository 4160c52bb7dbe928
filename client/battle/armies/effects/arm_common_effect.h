#pragma once
#include "client/battle/armies/effects/arm_effect_base.h"

namespace client {

// Goes with its army for some seconds, or until it is closed. Values: the seconds (negative: no end), and the
// degrees by which the model is turned when it is made.
class ArmCommonEffect : public ArmEffectBase {
 public:
  void SetEffectData(int64_t uid, const std::string& path, float scale, const Args& parms) override;
  void ReShowEffectData() override;
  void ResLoadBack() override;
  void Tick(float deltaTime) override;
  void CloseEffect() override;
  void CloseEffectImmediately() override;
  BOOST_DESCRIBE_CLASS(ArmCommonEffect, (ArmEffectBase), (), (), ())

 private:
  float currTime_ = 0, closeTime_ = -1;
  float angleY_ = 0;
};

}  // namespace client
