#include "engine/device/device.h"

#include "engine/frame/loop.h"

namespace engine {

Device& device() {
  static Device& device = Loop::untilEnd<Device>();
  return device;
}

Mat4 deviceProjection(const Mat4& projection, bool intoTexture) {
  const GraphicsFeatures& features = device().features;
  Mat4 result = projection;
  for (int column = 0; column < 4; ++column) {
    if (intoTexture && features.graphicsUVStartsAtTop) result.at(1, column) *= -1;
    if (features.usesReversedZBuffer) {  // depth runs from 1 at the near plane to 0 at the far one
      result.at(2, column) = (projection.at(3, column) - projection.at(2, column)) / 2;
    }
  }
  return result;
}

}  // namespace engine
