#pragma once
#include "engine/assets/asset.h"

namespace engine {

// Settings of the render pipeline. Two slots hold the one in use: the graphics settings and the
// quality settings. Either may be none.
class PipelineAsset final : public Asset {
 public:
  static Ref<PipelineAsset> graphics();
  static void setGraphics(const Ref<PipelineAsset>& asset);
  static Ref<PipelineAsset> quality();
  static void setQuality(const Ref<PipelineAsset>& asset);
  BOOST_DESCRIBE_CLASS(PipelineAsset, (Asset), (), (), ())
};

}  // namespace engine
