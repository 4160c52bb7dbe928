#pragma once
#include "engine/motion/tween.h"
#include "engine/ui/ui.h"

namespace client {

// How elements of the HUD fade, alone (HudTweenAlpha) or many at once (HudTweenAlphaManager).
enum class HudFadeState { HIDE, ShowTween, Show, HIDETween };
BOOST_DESCRIBE_ENUM(HudFadeState, HIDE, ShowTween, Show, HIDETween)

constexpr bool IsShowing(HudFadeState state) {
  return state == HudFadeState::ShowTween || state == HudFadeState::Show;
}

// Sets or fades the alpha of a graphic and a canvas group, whichever are there. The answered fade is that
// of the group, if there is one: it alone has the HUD's delay and ease, and its end is that of the fade.
void SetHudAlpha(const engine::Ref<engine::Graphic>& graphic,
                 const engine::Ref<engine::CanvasGroup>& group, float alpha);
engine::Ref<engine::Tween> FadeHud(const engine::Ref<engine::Graphic>& graphic,
                                   const engine::Ref<engine::CanvasGroup>& group, bool show);

}  // namespace client
