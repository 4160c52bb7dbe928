#pragma once
#include <optional>
#include <vector>

#include "client/battle/armies/effects/arm_effect_base.h"
#include "engine/graphics/renderer.h"

namespace client {

// Lines from an army to a target, for some seconds. Values: the target's uid, the seconds
// (negative: nothing is drawn), and how far from the army and from the target the lines end.
class ArmLineEffect : public ArmEffectBase {
 public:
  void SetEffectData(int64_t uid, const std::string& path, float scale, const Args& parms) override;
  void TakeValues(const Args& parms) override;
  void ResLoadBack() override;
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ArmLineEffect, (ArmEffectBase), (), (), ())

 private:
  void Draw(engine::Vec3 end);

  int64_t target_ = -1;
  std::optional<engine::Vec3> end_;  // place of the target, or where it was last seen
  engine::Vec3 mOffset_, tarOffset_;
  float closeTime_ = -1, curTime_ = 0;
  std::vector<Weak<engine::LineRenderer>> lines_;
};

}  // namespace client
