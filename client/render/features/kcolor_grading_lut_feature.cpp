#include "client/render/features/kcolor_grading_lut_feature.h"

#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

KColorGradingLutParams& KColorGradingLutFeature::K_Params() {
  static auto& params = engine::Loop::untilEnd<KColorGradingLutParams>();
  return params;
}

}  // namespace client::Vorn::Rendering
