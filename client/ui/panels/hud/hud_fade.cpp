/*
 * Fades one element between alpha 0 and 1 and keeps in `currStatue` where it stands. `Follow`
 * compares a level with the band and, on a change, goes through the owner's `StartFade`, which
 * comes back to `Fade`. `Fade` runs a tween, held in `currTweener`, and `End` settles the state
 * once it completes.
 */
#include "client/ui/panels/hud/hud_fade.h"

#include "client/core/lua/lua.h"

namespace client {

using engine::CanvasGroup;
using engine::Graphic;
using engine::Ref;

namespace {

// Seconds of a fade, and before an element shows.
constexpr float fadeTime = 0.4f, delayOfShowing = 0.1f;

// Sets the alpha of the graphic and of the group, as far as there are any.
void SetAlpha(const Ref<Graphic>& graphic, const Ref<CanvasGroup>& group, float alpha) {
  if (group) group->alpha = alpha;
  if (!graphic) return;
  engine::Color color = graphic->color();
  color.a = alpha;
  graphic->setColor(color);
}

// An element that is still fading in counts as showing, so `Follow` doesn't start the same fade
// again at the next level.
bool IsShowing(HudFade::TweenAlphaEnum state) {
  using enum HudFade::TweenAlphaEnum;
  return state == ShowTween || state == Show;
}

}  // namespace

LUA_EXPOSE(HudFadeStates::TweenAlphaEnum);

void HudFade::Begin() {
  Stop();
  SetAlpha(graphic, group, 0);
  Switch(false);
  currStatue = TweenAlphaEnum::HIDE;
}

void HudFade::Follow(int lodLevel) {
  // Both ends belong to the band: with 2 and 4, level 4 shows the element and level 5 hides it.
  bool show = downLevel <= lodLevel && lodLevel <= upLevel;
  if (show != IsShowing(currStatue)) {
    StartFade(show ? TweenAlphaEnum::ShowTween : TweenAlphaEnum::HIDETween);
  }
}

void HudFade::Fade(TweenAlphaEnum state) {
  Stop();
  const bool show = IsShowing(state);
  // Switching on comes before the fade, or nothing of it would be seen; switching off waits for
  // `End`.
  if (show) Switch(true);
  currStatue = state;
  if (!graphic && !group) return End(show);
  // Starting from the present alpha keeps an element from jumping when its fade is turned round
  // midway.
  const float from = group ? group->alpha : graphic->color().a;
  currTweener = engine::tweenTo<float>(
      [from] { return from; }, [one = graphic, all = group](float now) { SetAlpha(one, all, now); },
      show, fadeTime);
  group ? currTweener->owner(group.lock()) : currTweener->owner(graphic.lock());
  currTweener->ease(engine::Ease::InOutCubic)->delay(show ? delayOfShowing : 0);
  currTweener->onComplete({&Self(), [this, show] { End(show); }});
}

void HudFade::End(bool show) {
  currTweener = engine::none;
  currStatue = show ? TweenAlphaEnum::Show : TweenAlphaEnum::HIDE;
  if (!show) Switch(false);
}

// The state stays as it was: after a stop amid ShowTween the element still counts as showing.
void HudFade::Stop() { kill(std::exchange(currTweener, engine::none)); }

}  // namespace client
