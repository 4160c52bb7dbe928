#pragma once
#include "client/core/const_define.h"
#include "client/ui/widgets/uimage.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"

namespace client::Vorn::UI {

// The button of every screen. It counts the listeners of the rules: without one it isn't clicked,
// but may tell the player that its feature is still locked.
class UButton : public engine::Button {
 public:
  void AddListener(const Delegate<void()>& action);
  void RemoveListener(const Delegate<void()>& action);
  void RemoveAllListener();
  void SetGray(bool isShow, bool isCanClick);
  void SetTweenScale(float scale);

  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;

  // The names of the image's sprites in the atlas, for each state of the button.
  std::string PressSpriteName, DissSpriteName;
  std::string normalSpriteName;
  Weak<UImage> unpackImage;  // the image that the button changes, if it is a UImage
  int listenEventCount = 0, longPressListenEventCount = 0, upDownEventCount = 0;
  bool tipUnActiveFunc = false;  // whether a click without listeners gives the player a hint
  std::string unOpenFunStr = "unOpenFunc";
  bool isGray = false;
  ConstDefine::TweenScaleTarget tweenScaleTarget = ConstDefine::TweenScaleTarget::All;
  float tweenTime = 0.2f;  // seconds that a press and a release take
  float tweenScale = 1;    // the button's scale while it isn't pressed
  bool muteBtnSound = false;
  std::string clickClipPath;  // the button's own sound; the common one when empty
  BOOST_DESCRIBE_CLASS(UButton, (engine::Button),
                       (PressSpriteName, DissSpriteName, normalSpriteName, unpackImage,
                        listenEventCount, longPressListenEventCount, upDownEventCount,
                        tipUnActiveFunc, unOpenFunStr, isGray, tweenScaleTarget, tweenTime,
                        tweenScale, muteBtnSound, clickClipPath),
                       (), ())
  // Listeners aren't copied, so a copy begins to count them anew.
  static constexpr std::string_view notStored[] = {"listenEventCount", "longPressListenEventCount",
                                                   "upDownEventCount"};

 protected:
  void wake() override;
  void onDestroy() override;
  void changeState(State state, bool atOnce) override;

 private:
  void ShowHint();
  void PlayClickSound();

  double lastClickTime_ = 0;
  std::string shownSpriteName_;  // the sprite that the last change of state has set
  Ref<engine::Tween> scaleDownTween_, scaleUpTween_;
};

}  // namespace client::Vorn::UI
