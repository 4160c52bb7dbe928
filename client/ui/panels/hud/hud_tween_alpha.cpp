#include "client/ui/panels/hud/hud_tween_alpha.h"

#include "client/scene/lod/lod_manager.h"
#include "engine/base/record.h"

namespace client {

void HudTweenAlpha::SetShowHUDLevel(int down, int up) {
  LUA_METHOD(SetShowHUDLevel, down, up);
  downLevel = down;
  upLevel = up;
}

void HudTweenAlpha::ShowHud() {
  LUA_METHOD(ShowHud);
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
  _graphic = none;
  _group = none;
  kill(std::exchange(currTweener_, none));
}

void HudTweenAlpha::SetInitAlpha() {
  LUA_METHOD(SetInitAlpha);
  kill(std::exchange(currTweener_, none));
  SetHudAlpha(_graphic, _group, 0);
  SetObjShow(false);
  currStatue_ = TweenAlphaEnum::HIDE;
}

void HudTweenAlpha::SetCurrLod(int id) {
  LUA_METHOD(SetCurrLod, id);
  bool show = downLevel <= id && id <= upLevel;
  if (show == IsShowing(currStatue_)) return;
  ShowTween(show ? TweenAlphaEnum::ShowTween : TweenAlphaEnum::HIDETween);
}

void HudTweenAlpha::ShowTween(TweenAlphaEnum state) {
  LUA_METHOD(ShowTween, state);
  kill(currTweener_);
  bool show = IsShowing(state);
  if (show && !isShow_) SetObjShow(true);
  currStatue_ = state;
  currTweener_ = FadeHud(_graphic, _group, show);
  if (currTweener_) currTweener_->onComplete({this, [this, show] { EndTween(show); }});
}

void HudTweenAlpha::EndTween(bool show) {
  LUA_METHOD(EndTween, show);
  currTweener_ = none;
  currStatue_ = show ? TweenAlphaEnum::Show : TweenAlphaEnum::HIDE;
  if (!show) SetObjShow(false);
}

void HudTweenAlpha::SetObjShow(bool show) {
  LUA_METHOD(SetObjShow, show);
  constexpr float farBack = 3000;
  isShow_ = show;
  engine::Vec3 place = transform()->localPosition();
  transform()->setLocalPosition({place.x, place.y, show ? 0 : farBack});
}

REGISTER_TYPE(HudTweenAlpha);

}  // namespace client
