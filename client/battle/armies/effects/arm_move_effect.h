#pragma once
#include <vector>

#include "client/battle/armies/effects/arm_effect_base.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/tween.h"

namespace client {

// The dust behind a moving army. It fades in and out. Value: the seconds of a fade.
class ArmMoveEffect : public ArmEffectBase {
 public:
  void SetEffectData(int64_t uid, const std::string& path, float scale, const Args& parms) override;
  void ReShowEffectData() override;
  void ResLoadBack() override;
  void ShowArmEffect() override;
  void Tick(float deltaTime) override;
  void CloseEffect() override;
  void CloseEffectImmediately() override;
  void Receive() override;
  void Destroy() override;

  void ResetColor();  // makes the dust invisible
  void ShowTween();
  BOOST_DESCRIBE_CLASS(ArmMoveEffect, (ArmEffectBase), (), (), ())

 private:
  void SetAlpha(float alpha);
  void Fade(float to, ArmEffectStage then);  // fades the dust from its present alpha
  void StopFade();

  std::vector<Weak<engine::Renderer>> particList_;
  float tweenTime_ = 0.5f;
  float alpha_ = 0;
  Ref<engine::Tween> tweenFide_;
};

}  // namespace client
