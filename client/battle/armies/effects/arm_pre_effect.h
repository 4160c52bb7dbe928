#pragma once
#include "client/battle/armies/effects/arm_effect_base.h"
#include "engine/motion/animation.h"

namespace client {

// Marks where a selected army would go. Clips let it come, stay and go.
class ArmPreEffect : public ArmEffectBase {
 public:
  void ReShowEffectData() override;
  void ResLoadBack() override;
  void ShowArmEffect() override;
  void Tick(float deltaTime) override;
  void CloseEffect() override;
  void CloseEffectImmediately() override;  // with a shorter clip

  void InitTime();
  void ShowStage(ArmEffectStage stage);  // plays its clip
  void TweenHideBack();                  // the last clip is over
  BOOST_DESCRIBE_CLASS(ArmPreEffect, (ArmEffectBase), (), (), ())

 private:
  bool HasMen() const;
  void FitArmy();

  Weak<engine::ClipPlayer> preAnim_;
  float currTime_ = 0, allTime_ = -1;  // of the clip in which it goes
  bool fitsMen_ = false;               // else it is smaller
};

}  // namespace client
