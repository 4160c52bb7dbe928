/*
 * Hands every caller the same changeable set of parameters, made at the first call.
 */
#include "client/render/kmix_direction_shadow_params.h"

#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

KMixDirectionShadowParams& KMixDirectionShadowFeatureRender::K_Params() {
  static auto& params = engine::Loop::untilEnd<KMixDirectionShadowParams>();
  return params;
}

}  // namespace client::Vorn::Rendering
