#pragma once
#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/ui/slider.h"

namespace client::Vorn::UI {

// A slider or progress bar. It glides to a value that the client or the rules set; a finger moves
// it directly.
class USlider : public engine::Slider {
 public:
  void SetManualValue(float input, bool tweenAnim, const Delegate<void()>& tweenCb);
  // Fills the bar up from 0 to `time`, in as many seconds.
  void LerpDownTween(float time, const Delegate<void(float value)>& updateCb,
                     const Delegate<void()>& finishCb);
  void KillTweener();
  void AddListener(const Delegate<void(float value)>& action);
  void RemoveListener(const Delegate<void(float value)>& action);

  void onDrag(engine::PointerEvent& event) override;

  float durcation = 0.3f;  // seconds that a glide takes
  bool subTween = false;   // the bar also glides to smaller values, instead of jumping there
  engine::Ease easeLine = engine::Ease::OutCubic;
  bool bSliderByTween = true;
  Delegate<void()> bSliderTweenCb;  // called once, after the next glide that ends
  float maxLimitValue = 1;          // the share of its maximum that the slider may reach
  BOOST_DESCRIBE_CLASS(USlider, (engine::Slider),
                       (durcation, subTween, easeLine, bSliderByTween, bSliderTweenCb,
                        maxLimitValue),
                       (), ())

 protected:
  void set(float value, bool tell) override;
  float allowed(float value) const override;
  void onDestroy() override;

 private:
  void PlayDragSound();
  void FinishGlide(const Delegate<void()>& finishCb);
  void Glide(float to, float seconds, const Delegate<void(float value)>& step,
             const Delegate<void()>& finishCb);

  Ref<engine::Tween> tweener_;
  bool bInitValue_ = false;  // the slider has got its first value, to which the bar never glides
  bool isDragged_ = false;   // whether a finger moves the slider right now
  float lastDragTime_ = 0;
};

}  // namespace client::Vorn::UI
