#pragma once
#include "client/core/object.h"
#include "engine/graphics/renderer.h"

namespace client {

// Tells which of its scene's lightmaps lights a mesh, and which part of it.
class MeshRendererLightmapData : public engine::Component {
 public:
  void SetLightmapData();

  Weak<engine::Renderer> meshRenderer;
  int LightmapIndex = 0;
  engine::Vec4 LightmapScaleOffset{1, 1, 0, 0};
  BOOST_DESCRIBE_CLASS(MeshRendererLightmapData, (engine::Component),
                       (meshRenderer, LightmapIndex, LightmapScaleOffset), (), ())
};

}  // namespace client
