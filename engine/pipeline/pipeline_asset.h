#pragma once
#include <vector>

#include "engine/assets/asset.h"
#include "engine/pipeline/render_feature.h"

namespace engine {

// Settings of the render pipeline. Two slots hold the one in use: the graphics settings and the
// quality settings. Either may be none.
class PipelineAsset final : public Asset {
 public:
  static Ref<PipelineAsset> graphics();
  static void setGraphics(const Ref<PipelineAsset>& asset);
  static Ref<PipelineAsset> quality();
  static void setQuality(const Ref<PipelineAsset>& asset);
  // By which cameras draw: the quality settings' one, else the other.
  static Ref<PipelineAsset> current();

  // Shaders may read the camera's depth, and its picture without what is transparent.
  bool depthTexture = false, opaqueTexture = false;
  bool mainLightShadows = true;
  bool softShadows = true;
  int shadowMapSize = 2048;
  float shadowDistance = 50;
  bool highRange = true;  // colours brighter than white
  int samples = 1;        // for each pixel: 1, 2 or 4
  bool batches = true;    // draws of one shader cost less in a row
  int gradingSize = 32;   // of the lookup texture
  std::vector<Ref<RenderFeature>> features;
  BOOST_DESCRIBE_CLASS(PipelineAsset, (Asset),
                       (depthTexture, opaqueTexture, mainLightShadows, softShadows, shadowMapSize,
                        shadowDistance, highRange, samples, batches, gradingSize, features),
                       (), ())

 private:
  friend class CameraDrawing;
  // Of the current one, created.
  static std::vector<Ref<RenderFeature>> runningFeatures();
};

}  // namespace engine
