/*
 * Hands a mesh's stored lightmap index and placement to its renderer, or switches the component
 * off when there is no renderer.
 */
#include "client/render/renderers/mesh_renderer_lightmap_data.h"

#include "engine/base/record.h"

namespace client {

void MeshRendererLightmapData::SetLightmapData() {
  LUA_METHOD(SetLightmapData);
  if (!meshRenderer) {
    setEnabled(false);
    return;
  }
  meshRenderer->lightmap = LightmapIndex;
  meshRenderer->lightmapPlace = LightmapScaleOffset;
}

REGISTER_TYPE(MeshRendererLightmapData);

}  // namespace client
