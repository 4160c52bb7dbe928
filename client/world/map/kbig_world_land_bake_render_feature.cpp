#include "client/world/map/kbig_world_land_bake_render_feature.h"

namespace client::Vorn::Rendering {

void KBigWorldLandBakeRenderFeature::Enable(bool yes) {
  m_Params.Enable = m_Params.beginBake = yes;
  if (!yes) m_Params.IsBaked = false;
}

void KBigWorldLandBakeRenderFeature::Bake() {
  if (m_Params.Enable) m_Params.beginBake = true;
}

}  // namespace client::Vorn::Rendering
