#include "client/ui/panels/hud/hud_fade.h"

#include "client/core/lua/lua.h"

namespace client {

using engine::Graphic;
using engine::Ref;
using engine::Tween;

namespace {

constexpr float fadeTime = 0.4f, delayOfShowing = 0.1f;  // seconds

void SetAlpha(Graphic& graphic, float alpha) {
  engine::Color color = graphic.color();
  color.a = alpha;
  graphic.setColor(color);
}

Ref<Tween> FadeTo(const Ref<Graphic>& graphic, float alpha) {
  return engine::tweenTo<float>([of = graphic.get()] { return of->color().a; },
                                [of = graphic.get()](float now) { SetAlpha(*of, now); }, alpha,
                                fadeTime)
      ->owner(graphic);
}

bool IsShowing(HudFade::TweenAlphaEnum state) {
  using enum HudFade::TweenAlphaEnum;
  return state == ShowTween || state == Show;
}

}  // namespace

LUA_EXPOSE(HudFadeStates::TweenAlphaEnum);

void HudFade::Begin() {
  Stop();
  if (Ref<Graphic> shown = graphic) SetAlpha(*shown, 0);
  if (group) group->alpha = 0;
  Switch(false);
  currStatue = TweenAlphaEnum::HIDE;
}

void HudFade::Follow(int lodLevel) {
  bool show = downLevel <= lodLevel && lodLevel <= upLevel;
  if (show != IsShowing(currStatue)) {
    StartFade(show ? TweenAlphaEnum::ShowTween : TweenAlphaEnum::HIDETween);
  }
}

// The fade that counts is that of the group, if there is one: it alone has the delay and the ease.
void HudFade::Fade(TweenAlphaEnum state) {
  Stop();
  const bool show = IsShowing(state);
  if (show) Switch(true);
  currStatue = state;
  if (graphic) currTweener = FadeTo(graphic.lock(), show);
  if (group) currTweener = engine::fadeTo(group.lock(), show, fadeTime);
  if (!currTweener) return End(show);
  currTweener->ease(engine::Ease::InOutCubic)->delay(show ? delayOfShowing : 0);
  currTweener->onComplete({dynamic_cast<engine::Object*>(this), [this, show] { End(show); }});
}

void HudFade::End(bool show) {
  currTweener = engine::none;
  currStatue = show ? TweenAlphaEnum::Show : TweenAlphaEnum::HIDE;
  if (!show) Switch(false);
}

void HudFade::Stop() { kill(std::exchange(currTweener, engine::none)); }

}  // namespace client
