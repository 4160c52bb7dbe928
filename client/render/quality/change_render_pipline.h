#pragma once
#include "client/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/pipeline_asset.h"

namespace client {

// Stands beside the camera of a scene that draws by a pipeline asset of its own. While the scene is
// open, that asset is in use and the world's camera rests. Such scenes may lie on top of each other
// and end in any order.
class ChangeRenderPipline : public engine::Component {
 public:
  // The pipeline asset by which the world is drawn, even while a scene on top of it draws by
  // another one.
  static Ref<engine::PipelineAsset> OfWorld();
  // Goes back to a former pipeline asset, whose features and baked pictures then begin anew.
  void Reset(const Ref<engine::PipelineAsset>& lastAsset);

  std::string targetAssetStr;  // path of the pipeline asset, for people to read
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
