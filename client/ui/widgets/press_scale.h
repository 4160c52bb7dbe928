#pragma once
#include "client/core/const_define.h"
#include "client/ui/widgets/own_scale.h"
#include "engine/ui/selectable.h"

namespace client::Vorn::UI {

// Scales a button or toggle, or only its graphic, when a finger presses or leaves it. Answers none
// when nothing is to be scaled.
inline Ref<engine::Tween> PressScale(const engine::Selectable& control,
                                     ConstDefine::TweenScaleTarget what, float scale,
                                     float seconds) {
  using Target = ConstDefine::TweenScaleTarget;
  Ref<engine::Transform> place;
  if (what == Target::All) place = control.transform();
  if (what == Target::Target && control.target()) place = control.target()->transform();
  if (!place) return none;
  return OwnScaleTo(place, engine::Vec3::one * scale, seconds)->ease(engine::Ease::InOutElastic);
}

}  // namespace client::Vorn::UI
