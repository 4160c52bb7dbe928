/*
 * Gives the rectangle fitter the transform of FitterText to follow, or none without a text, and
 * starts both offsets at 10.
 */
#include "client/ui/widgets/utext_size_fitter.h"

namespace client::Vorn::UI {

UTextSizeFitter::UTextSizeFitter() {
  LUA_CONSTRUCTOR(UTextSizeFitter);
  mFitterType = FitterType::All;
  HorizontalOffset = VerticalOffset = 10;
}

Ref<engine::Transform> UTextSizeFitter::Followed() const {
  LUA_METHOD(Followed);
  return FitterText ? FitterText->transform() : none;
}

REGISTER_TYPE(UTextSizeFitter);

}  // namespace client::Vorn::UI
