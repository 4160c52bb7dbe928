#pragma once
#include "client/battle/armies/effects/arm_effect_base.h"
#include "engine/motion/animation.h"

namespace client {

// Marks where a selected army would go. Animations let the mark come, stay and go.
class ArmPreEffect : public ArmEffectBase {
 public:
  void ReShowEffectData() override;
  void ResLoadBack() override;
  void ShowArmEffect() override;
  void Tick(float deltaTime) override;
  void CloseEffect() override;
  void CloseEffectImmediately() override;  // the mark goes with a shorter clip

  void InitTime();
  void ShowStage(ArmEffectStage stage);  // plays the clip of this stage of the mark
  void TweenHideBack();                  // the last clip is over, and the mark goes
  BOOST_DESCRIBE_CLASS(ArmPreEffect, (ArmEffectBase), (), (), ())

 private:
  bool HasMen() const;
  void FitArmy();

  Weak<engine::ClipPlayer> preAnim_;
  float currTime_ = 0, allTime_ = -1;  // seconds of the clip with which the mark goes
  bool fitsMen_ = false;  // whether the mark has the size for an army whose soldiers show
};

}  // namespace client
