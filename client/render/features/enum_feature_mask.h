#pragma once
#include <cstdint>

namespace client::Vorn::Rendering {

// Bits of CameraSettings::features: a render feature draws for the cameras that have its bit.
struct EnumFeatureMask {
  static constexpr uint32_t KMixDirectionShadow = 2;
  static constexpr uint32_t ColorGradingLut = 4;
  static constexpr uint32_t WaterActive = 8;
  static constexpr uint32_t BigWorldLandBake = 64;
};

}  // namespace client::Vorn::Rendering
