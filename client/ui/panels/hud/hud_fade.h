#pragma once
#include "engine/base/describe.h"
#include "engine/base/record.h"
#include "engine/motion/tween.h"
#include "engine/ui/ui.h"

namespace client {

// The states of an element of the HUD: hidden, shown, or fading.
struct HudFadeStates {
  DEFINE_NESTED_ENUM(TweenAlphaEnum, HIDE, ShowTween, Show, HIDETween)
  BOOST_DESCRIBE_CLASS(HudFadeStates, (), (), (), ())
};

// One element of the HUD, alone (HudTweenAlpha) or among many (HudTweenAlphaManager). It shows in a
// band of the camera's levels of detail, and fades in and out. The rules may replace `StartFade`
// and `Switch` at the element's owner.
class HudFade : public HudFadeStates {
 public:
  virtual ~HudFade() = default;

  void Begin();               // hides the element, whatever it did before
  void Follow(int lodLevel);  // fades in or out when the level enters or leaves the element's band
  void Fade(TweenAlphaEnum state);
  void Stop();  // leaves the element as it is amid a fade

  engine::Weak<engine::Graphic> graphic;
  engine::Weak<engine::CanvasGroup> group;
  engine::Ref<engine::Tween> currTweener;  // the running fade
  int downLevel = 0, upLevel = 0;  // the first and last level of detail in which the element shows
  bool isShow = true;              // whether the element is switched on
  TweenAlphaEnum currStatue = TweenAlphaEnum::HIDE;
  BOOST_DESCRIBE_CLASS(HudFade, (HudFadeStates),
                       (graphic, group, currTweener, downLevel, upLevel, isShow, currStatue), (),
                       ())
  static constexpr engine::OlderName olderNames[] = {{"_graphic", "graphic"}, {"_group", "group"}};
  static constexpr std::string_view notStored[] = {"currTweener", "isShow", "currStatue"};

 protected:
  virtual engine::Object& Self() = 0;
  // The owner's step that begins a fade; it has to call `Fade`.
  virtual void StartFade(TweenAlphaEnum state) = 0;
  virtual void Switch(bool show) = 0;  // switches the element on or off

 private:
  void End(bool show);
};

}  // namespace client
