#include "client/ui/panels/hud/hud_fade.h"

namespace client {

using engine::CanvasGroup;
using engine::Graphic;
using engine::Ref;
using engine::Tween;

namespace {

constexpr float fadeTime = 0.4f, delayOfShowing = 0.1f;  // seconds

void setAlpha(Graphic& graphic, float alpha) {
  engine::Color color = graphic.color();
  color.a = alpha;
  graphic.setColor(color);
}

Ref<Tween> fade(const Ref<Graphic>& graphic, float alpha) {
  return engine::tweenTo<float>([of = graphic.get()] { return of->color().a; },
                                [of = graphic.get()](float now) { setAlpha(*of, now); }, alpha,
                                fadeTime)
      ->owner(graphic);
}

Ref<Tween> fade(const Ref<CanvasGroup>& group, float alpha) {
  return engine::tweenTo<float>([of = group.get()] { return of->alpha; },
                                [of = group.get()](float now) { of->alpha = now; }, alpha, fadeTime)
      ->owner(group);
}

}  // namespace

void setHudAlpha(const Ref<Graphic>& graphic, const Ref<CanvasGroup>& group, float alpha) {
  if (graphic) setAlpha(*graphic, alpha);
  if (group) group->alpha = alpha;
}

Ref<Tween> fadeHud(const Ref<Graphic>& graphic, const Ref<CanvasGroup>& group, bool show) {
  float alpha = show ? 1 : 0;
  Ref<Tween> tracked;
  if (graphic) tracked = fade(graphic, alpha);
  if (group) tracked = fade(group, alpha);
  if (tracked) tracked->ease(engine::Ease::InOutCubic);
  if (tracked && show) tracked->delay(delayOfShowing);
  return tracked;
}

}  // namespace client
