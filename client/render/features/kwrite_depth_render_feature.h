#pragma once
#include <vector>

#include "client/render/features/imanual_update.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

// Draws the depth of chosen renderers after the opaque ones. Transparent things don't leave their
// depth otherwise; their materials' second pass writes it.
class KWriteDepthRenderFeature final : public engine::RenderFeature {
 public:
  // The list of renderers that draw their depth, which the rules choose.
  class KWriteDepthRenderFeatureParams : public IManualUpdate {
   public:
    void Add(const Ref<engine::Renderer>& renderer);
    // Removes the renderer once, if it is in twice.
    void Remove(const Ref<engine::Renderer>& renderer);

    std::vector<Weak<engine::Renderer>> depthObjectQueue;  // a renderer may be in twice
    BOOST_DESCRIBE_CLASS(KWriteDepthRenderFeatureParams, (IManualUpdate), (depthObjectQueue), (),
                         ())
  };
  static Ref<KWriteDepthRenderFeatureParams> K_Params();

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  BOOST_DESCRIBE_CLASS(KWriteDepthRenderFeature, (engine::RenderFeature), (), (), ())

  class KWriteDepthRenderPass;

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
