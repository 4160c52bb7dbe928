#pragma once
#include <optional>

#include "client/battle/armies/effects/arm_effect_base.h"

namespace client {

// An effect that goes with its army and looks away from a target. Value: the target's
// uid; without one the target is whomever the army fights.
class ArmTargetEffect : public ArmEffectBase {
 public:
  void TakeValues(const Args& parms) override;
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ArmTargetEffect, (ArmEffectBase), (), (), ())

 private:
  std::optional<int64_t> target_;
};

}  // namespace client
