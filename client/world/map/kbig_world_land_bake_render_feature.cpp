/*
 * Switches the flags that steer the baking of the land. Forbidding it by configuration also turns
 * the shader keyword off; disabling it only drops the finished bake and any pending one.
 */
#include "client/world/map/kbig_world_land_bake_render_feature.h"

#include "engine/graphics/shader_values.h"

namespace client::Vorn::Rendering {

void KBigWorldLandBakeRenderFeature::ConfigEnable(bool yes) {
  m_Params.ConfigEnable = yes;
  if (yes) return;
  engine::shaderGlobals().setKeyword("_ENABLE_SCREENSPACE_LAND", false);
  m_Params.IsBaked = false;
}

void KBigWorldLandBakeRenderFeature::Enable(bool yes) {
  m_Params.Enable = m_Params.beginBake = yes;
  if (!yes) m_Params.IsBaked = false;
}

void KBigWorldLandBakeRenderFeature::Bake() {
  if (m_Params.Enable) m_Params.beginBake = true;
}

}  // namespace client::Vorn::Rendering
