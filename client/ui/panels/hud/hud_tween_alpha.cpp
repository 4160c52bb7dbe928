/*
 * Ties the fade to a single component and its own object. A level, told by the caller or taken
 * from `LodManager`, goes through `SetCurrLod` to `Follow`, which comes back through `StartFade`
 * and `ShowTween` to `Fade`.
 */
#include "client/ui/panels/hud/hud_tween_alpha.h"

#include "client/core/engine_object_extensions.h"
#include "client/scene/lod/lod_manager.h"

namespace client {

void HudTweenAlpha::SetShowHUDLevel(int down, int up) {
  LUA_METHOD(SetShowHUDLevel, down, up);
  downLevel = down;
  upLevel = up;
}

void HudTweenAlpha::ShowHud() {
  LUA_METHOD(ShowHud);
  // Hiding comes first, so that `Follow` starts from HIDE and fades in if the level fits. Without
  // a present level the element stays hidden.
  SetInitAlpha();
  if (std::optional<LodData> band = LodManager::Instance()->GetCurLod()) SetCurrLod(band->Id);
}

void HudTweenAlpha::OnCameraLodChange(int id) {
  LUA_METHOD(OnCameraLodChange, id);
  SetCurrLod(id);
}

void HudTweenAlpha::ReiveHud() { LUA_METHOD(ReiveHud); }

void HudTweenAlpha::DestroyHud() {
  LUA_METHOD(DestroyHud);
  // The tween has its own copies of both references, so clearing the members wouldn't end it.
  Stop();
  graphic = none;
  group = none;
}

void HudTweenAlpha::SetInitAlpha() {
  LUA_METHOD(SetInitAlpha);
  Begin();
}

void HudTweenAlpha::SetCurrLod(int id) {
  LUA_METHOD(SetCurrLod, id);
  Follow(id);
}

void HudTweenAlpha::ShowTween(TweenAlphaEnum state) {
  LUA_METHOD(ShowTween, state);
  Fade(state);
}

void HudTweenAlpha::SetObjShow(bool show) {
  LUA_METHOD(SetObjShow, show);
  isShow = show;
  EngineObjectExtensions::SetUIActive(transform(), show);
}

void HudTweenAlpha::StartFade(TweenAlphaEnum state) {
  LUA_METHOD(StartFade, state);
  ShowTween(state);
}

void HudTweenAlpha::Switch(bool show) {
  LUA_METHOD(Switch, show);
  SetObjShow(show);
}

REGISTER_TYPE(HudTweenAlpha);

}  // namespace client
