#pragma once
#include "client/core/object.h"
#include "client/ui/panels/hud/hud_fade.h"

namespace client {

// Shows one element of the HUD, its own object, in a band of the camera's levels of detail. The rules tell it
// the level.
class HudTweenAlpha : public engine::Component, public HudFade {
 public:
  void SetShowHUDLevel(int down, int up);  // both count; the next level is tested against them
  void ShowHud();                          // begins hidden
  void OnCameraLodChange(int id);
  void ReiveHud();  // for the rules to fill
  void DestroyHud();

  void SetInitAlpha();
  void SetCurrLod(int id);
  void ShowTween(TweenAlphaEnum state);  // one of the two fades
  void SetObjShow(bool show);
  BOOST_DESCRIBE_CLASS(HudTweenAlpha, (engine::Component, HudFade), (), (), ())

 private:
  engine::Object& Self() override { return *this; }
  void StartFade(TweenAlphaEnum state) override;
  void Switch(bool show) override;
};

}  // namespace client
