#pragma once
#include "client/core/const_define.h"
#include "client/ui/widgets/uimage.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"

namespace client::Vorn::UI {

// The button of every screen. It counts the listeners of the rules: without one it may tell the player
// that its feature is still locked, and clicks nobody.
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

  // Sprites of its image for each state, by their names in the atlas.
  std::string PressSpriteName, DissSpriteName;
  std::string normalSpriteName;
  Weak<UImage> unpackImage;  // its target, if that is one
  int listenEventCount = 0, longPressListenEventCount = 0, upDownEventCount = 0;
  bool tipUnActiveFunc = false;  // whether a click without listeners shows the hint
  std::string unOpenFunStr = "unOpenFunc";
  bool isGray = false;
  ConstDefine::TweenScaleTarget tweenScaleTarget = ConstDefine::TweenScaleTarget::All;
  float tweenTime = 0.2f;  // seconds, of the press and of the release
  float tweenScale = 1;    // at rest
  bool muteBtnSound = false;
  std::string clickClipPath;  // else the common sound
  BOOST_DESCRIBE_CLASS(UButton, (engine::Button),
                       (PressSpriteName, DissSpriteName, normalSpriteName, unpackImage,
                        listenEventCount, longPressListenEventCount, upDownEventCount,
                        tipUnActiveFunc, unOpenFunStr, isGray, tweenScaleTarget, tweenTime,
                        tweenScale, muteBtnSound, clickClipPath),
                       (), ())
  // A copy has none yet.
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
  std::string shownSpriteName_;  // since its last change of state
  Ref<engine::Tween> scaleDownTween_, scaleUpTween_;
};

}  // namespace client::Vorn::UI
