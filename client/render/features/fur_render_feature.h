#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/pipeline/render_feature.h"

namespace client {

// Draws fur as shells around the skin: the same renderers again and again, each time a step further out.
// Stored:
//   {"class": "FurRenderFeature", "settings": {"PassLayerNum": 20}}
class FurRenderFeature final : public engine::RenderFeature {
 public:
  struct FilterSettings {
    int LayerMask = -1;
    std::vector<std::string> PassNames{"FurRendererBase"};  // the first one chooses the renderers
    BOOST_DESCRIBE_CLASS(FilterSettings, (), (LayerMask, PassNames), (), ())
  };
  struct PassSettings {
    std::string passTag = "FurRender";
    int PassLayerNum = 20;                 // shells
    int QueueMin = 2000, QueueMax = 5000;  // of the materials, both included
    engine::DrawEvent PassEvent = engine::DrawEvent::AfterSky;
    FilterSettings filterSettings;
    BOOST_DESCRIBE_CLASS(PassSettings, (),
                         (passTag, PassLayerNum, QueueMin, QueueMax, PassEvent, filterSettings), (),
                         ())
  };

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;

  class FurRenderPass;

  PassSettings settings;
  BOOST_DESCRIBE_CLASS(FurRenderFeature, (engine::RenderFeature), (settings), (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client
