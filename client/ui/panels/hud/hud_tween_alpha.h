#pragma once
#include "client/core/object.h"
#include "client/ui/panels/hud/hud_fade.h"

namespace client {

// Shows its own object, an element of the HUD, in a band of the camera's levels of detail. The
// rules tell it the level.
class HudTweenAlpha : public engine::Component, public HudFade {
 public:
  // The first and last level that show the element; the next level is tested against them.
  void SetShowHUDLevel(int down, int up);
  void ShowHud();  // begins anew with the element hidden
  void OnCameraLodChange(int id);
  void ReiveHud();  // called for elements that are put away; empty until the rules replace it
  void DestroyHud();

  void SetInitAlpha();
  void SetCurrLod(int id);
  void ShowTween(TweenAlphaEnum state);  // fades the element in or out, as `state` tells
  void SetObjShow(bool show);
  BOOST_DESCRIBE_CLASS(HudTweenAlpha, (engine::Component, HudFade), (), (), ())

 private:
  engine::Object& Self() override { return *this; }
  void StartFade(TweenAlphaEnum state) override;
  void Switch(bool show) override;
};

}  // namespace client
