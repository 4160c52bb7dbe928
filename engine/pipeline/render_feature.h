#pragma once
#include <vector>

#include "engine/pipeline/render_pass.h"

namespace engine {

class PipelineAsset;

// The passes that a feature wants for one camera and frame.
using PassList = std::vector<Ref<RenderPass>>;

// Something of the game's own in every camera's drawing. It stands with its settings among the features
// of a pipeline asset:
//   {"class": "PipelineAsset", "features": [{"class": "FurFeature", "shells": 20}]}
class RenderFeature : public Object {
 public:
  // Once, before the first camera that draws with the asset.
  virtual void create(const Ref<PipelineAsset>& /*asset*/) {}
  // For every camera in every frame.
  virtual void addPasses(PassList& passes, const Ref<FrameData>& frame) = 0;
  // Another asset took the place of this one, or the engine ends. It may be created again.
  virtual void dispose() {}
  BOOST_DESCRIBE_CLASS(RenderFeature, (Object), (), (), ())
};

}  // namespace engine
