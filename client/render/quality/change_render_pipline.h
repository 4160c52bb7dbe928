#pragma once
#include "client/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/pipeline_asset.h"

namespace client {

// Stands beside the camera of a scene that draws by a pipeline asset of its own. While it lives, that
// asset is in use and the world's camera rests. Such scenes may lie on top of each other and end in any
// order.
class ChangeRenderPipline : public engine::Component {
 public:
  // By which the world is drawn, also while such scenes are there.
  static Ref<engine::PipelineAsset> OfWorld();
  // Back to this asset, whose features and baked pictures then begin anew.
  void Reset(const Ref<engine::PipelineAsset>& lastAsset);

  std::string targetAssetStr;  // its path, for people
  Ref<engine::PipelineAsset> targetAsset;
  BOOST_DESCRIBE_CLASS(ChangeRenderPipline, (engine::Component), (targetAssetStr, targetAsset), (),
                       ())

 protected:
  void onEnable() override;
  void start() override;
  void onDestroy() override;

 private:
  Weak<engine::Camera> cam_;
};

}  // namespace client
