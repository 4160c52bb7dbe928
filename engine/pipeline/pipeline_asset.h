#pragma once
#include <vector>

#include "engine/assets/asset.h"
#include "engine/pipeline/render_feature.h"

namespace engine {

// Settings of the render pipeline. Two slots hold assets: the graphics settings and the quality
// settings. Either may be none.
class PipelineAsset final : public Asset {
 public:
  static Ref<PipelineAsset> graphics();
  static void setGraphics(const Ref<PipelineAsset>& asset);
  static Ref<PipelineAsset> quality();
  static void setQuality(const Ref<PipelineAsset>& asset);
  // The settings by which cameras draw: those of the quality slot, else those of the graphics slot.
  static Ref<PipelineAsset> current();

  // Whether shaders may read the camera's depth, and its picture without what is transparent.
  bool depthTexture = false, opaqueTexture = false;
  bool mainLightShadows = true;
  bool softShadows = true;
  int shadowMapSize = 2048;
  float shadowDistance = 50;
  bool highRange = true;  // allows colours brighter than white
  int samples = 1;        // samples for each pixel: 1, 2 or 4
  bool batches = true;    // makes draws of one shader in a row cheaper
  int gradingSize = 32;   // size of the lookup texture for grading colours
  std::vector<Ref<RenderFeature>> features;
  BOOST_DESCRIBE_CLASS(PipelineAsset, (Asset),
                       (depthTexture, opaqueTexture, mainLightShadows, softShadows, shadowMapSize,
                        shadowDistance, highRange, samples, batches, gradingSize, features),
                       (), ())

 private:
  friend class CameraDrawing;
  // The features of the settings in use, created when they aren't yet.
  static std::vector<Ref<RenderFeature>> runningFeatures();
};

}  // namespace engine
