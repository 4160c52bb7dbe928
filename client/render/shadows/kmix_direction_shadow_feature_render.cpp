#include "client/render/shadows/kmix_direction_shadow_feature_render.h"

#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

KMixDirectionShadowParams& KMixDirectionShadowFeatureRender::K_Params() {
  static auto& params = engine::Loop::untilEnd<KMixDirectionShadowParams>();
  return params;
}

}  // namespace client::Vorn::Rendering
