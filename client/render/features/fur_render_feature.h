#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/pipeline/render_feature.h"

namespace client {

// Draws fur as shells around the skin: the same renderers again and again, each time a step further
// out. Stored as:
//   {"class": "FurRenderFeature", "settings": {"PassLayerNum": 20}}
class FurRenderFeature final : public engine::RenderFeature {
 public:
  struct FilterSettings {
    int LayerMask = -1;
    std::vector<std::string> PassNames{"FurRendererBase"};  // the first pass chooses the renderers
    BOOST_DESCRIBE_CLASS(FilterSettings, (), (LayerMask, PassNames), (), ())
  };
  struct PassSettings {
    std::string passTag = "FurRender";
    int PassLayerNum = 20;                 // number of shells around the skin
    int QueueMin = 2000, QueueMax = 5000;  // draw order of the furry materials, both ends included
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
