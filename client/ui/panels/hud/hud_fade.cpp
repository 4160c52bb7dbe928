#include "client/ui/panels/hud/hud_fade.h"

namespace client {

using engine::CanvasGroup;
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

Ref<Tween> Fade(const Ref<Graphic>& graphic, float alpha) {
  return engine::tweenTo<float>([of = graphic.get()] { return of->color().a; },
                                [of = graphic.get()](float now) { SetAlpha(*of, now); }, alpha,
                                fadeTime)
      ->owner(graphic);
}

Ref<Tween> Fade(const Ref<CanvasGroup>& group, float alpha) {
  return engine::tweenTo<float>([of = group.get()] { return of->alpha; },
                                [of = group.get()](float now) { of->alpha = now; }, alpha, fadeTime)
      ->owner(group);
}

}  // namespace

void SetHudAlpha(const Ref<Graphic>& graphic, const Ref<CanvasGroup>& group, float alpha) {
  if (graphic) SetAlpha(*graphic, alpha);
  if (group) group->alpha = alpha;
}

Ref<Tween> FadeHud(const Ref<Graphic>& graphic, const Ref<CanvasGroup>& group, bool show) {
  float alpha = show ? 1 : 0;
  Ref<Tween> tracked;
  if (graphic) tracked = Fade(graphic, alpha);
  if (group) tracked = Fade(group, alpha);
  if (tracked) tracked->ease(engine::Ease::InOutCubic);
  if (tracked && show) tracked->delay(delayOfShowing);
  return tracked;
}

}  // namespace client
