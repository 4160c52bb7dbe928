#pragma once
#include "engine/base/describe.h"
#include "engine/base/record.h"
#include "engine/motion/tween.h"
#include "engine/ui/ui.h"

namespace client {

// What an element of the HUD does.
struct HudFadeStates {
  DEFINE_NESTED_ENUM(TweenAlphaEnum, HIDE, ShowTween, Show, HIDETween)
  BOOST_DESCRIBE_CLASS(HudFadeStates, (), (), (), ())
};

// One element of the HUD, alone (HudTweenAlpha) or among many (HudTweenAlphaManager). It shows in a band of
// the camera's levels of detail, and fades in and out. The rules may replace the two steps that its owner has.
class HudFade : public HudFadeStates {
 public:
  virtual ~HudFade() = default;

  void Begin();               // hidden, whatever it did before
  void Follow(int lodLevel);  // fades when this leads into its band, or out of it
  void Fade(TweenAlphaEnum state);
  void Stop();  // as it stands

  engine::Weak<engine::Graphic> graphic;
  engine::Weak<engine::CanvasGroup> group;
  engine::Ref<engine::Tween> currTweener;  // the running fade
  int downLevel = 0, upLevel = 0;          // of detail, in which it shows; both count
  bool isShow = true;                      // switched on
  TweenAlphaEnum currStatue = TweenAlphaEnum::HIDE;
  BOOST_DESCRIBE_CLASS(HudFade, (HudFadeStates),
                       (graphic, group, currTweener, downLevel, upLevel, isShow, currStatue), (),
                       ())
  static constexpr engine::OlderName olderNames[] = {{"_graphic", "graphic"}, {"_group", "group"}};
  static constexpr std::string_view notStored[] = {"currTweener", "isShow", "currStatue"};

 protected:
  virtual engine::Object& Self() = 0;
  virtual void StartFade(TweenAlphaEnum state) = 0;  // ends in Fade
  virtual void Switch(bool show) = 0;                // on or off

 private:
  void End(bool show);
};

}  // namespace client
