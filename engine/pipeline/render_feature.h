#pragma once
#include <vector>

#include "engine/pipeline/render_pass.h"

namespace engine {

class PipelineAsset;

// The passes that features want drawn for one camera and frame.
using PassList = std::vector<Ref<RenderPass>>;

// Something of the game's own that takes part in every camera's drawing. It stands with its
// settings among the features of a pipeline asset:
//   {"class": "PipelineAsset", "features": [{"class": "FurFeature", "shells": 20}]}
class RenderFeature : public Object {
 public:
  // Called once, before the first camera draws with the asset.
  virtual void create(const Ref<PipelineAsset>& /*asset*/) {}
  // Called for every camera in every frame, to add passes to its drawing.
  virtual void addPasses(PassList& passes, const Ref<FrameData>& frame) = 0;
  // Called when another asset takes the place of this one, or the engine ends. The feature may be
  // created again.
  virtual void dispose() {}
  BOOST_DESCRIBE_CLASS(RenderFeature, (Object), (), (), ())
};

}  // namespace engine
