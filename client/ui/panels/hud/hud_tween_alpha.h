#pragma once
#include "client/core/object.h"
#include "client/ui/panels/hud/hud_fade.h"

namespace client {

// Shows one element of the HUD in a band of the camera's levels of detail, and fades it in and out. The
// rules tell it the level.
class HudTweenAlpha : public engine::Component {
 public:
  using TweenAlphaEnum = HudFadeState;

  void SetShowHUDLevel(int down, int up);  // both count; the next level is tested against them
  void ShowHud();                          // begins hidden
  void OnCameraLodChange(int id);
  void ReiveHud();  // for the rules to fill
  void DestroyHud();

  void SetInitAlpha();
  void SetCurrLod(int id);
  void ShowTween(TweenAlphaEnum state);  // one of the two fades
  void SetObjShow(bool show);            // hidden ones lie far back

  int downLevel = 0, upLevel = 0;
  BOOST_DESCRIBE_CLASS(HudTweenAlpha, (engine::Component), (downLevel, upLevel), (),
                       (_graphic, _group))

 private:
  void EndTween(bool show);

  Weak<engine::Graphic> _graphic;
  Weak<engine::CanvasGroup> _group;
  TweenAlphaEnum currStatue_ = TweenAlphaEnum::HIDE;
  Ref<engine::Tween> currTweener_;
  bool isShow_ = false;
};

}  // namespace client
