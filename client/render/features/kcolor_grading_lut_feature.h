#pragma once
#include "client/render/features/imanual_update.h"

namespace client::Vorn::Rendering {

struct KColorGradingLutParams : IManualUpdate {};

// Works out the texture by which the picture's colours are graded, and keeps it over frames.
class KColorGradingLutFeature {
 public:
  static KColorGradingLutParams& K_Params();
};

}  // namespace client::Vorn::Rendering
