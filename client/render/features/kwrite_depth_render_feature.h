#pragma once
#include <vector>

#include "client/render/features/imanual_update.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

// Lets chosen renderers leave their depth after the opaque ones, which what looks transparent doesn't do
// by itself. Their materials' second pass writes it.
class KWriteDepthRenderFeature final : public engine::RenderFeature {
 public:
  // The rules choose the renderers.
  class KWriteDepthRenderFeatureParams : public IManualUpdate {
   public:
    void Add(const Ref<engine::Renderer>& renderer);
    void Remove(const Ref<engine::Renderer>& renderer);  // once

    std::vector<Weak<engine::Renderer>> depthObjectQueue;  // may hold one twice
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
