/*
 * Holds the stored settings of the resolve step and the one pass that create makes from them,
 * which addPasses hands out until dispose lets it go.
 */
#pragma once
#include "client/render/shadows/per_object_shadow_resolve_pass.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::RenderFeature {

// Brings the shadows that PerObjectShadowRendererFeature draws into the picture.
class PerObjectShadowResolveRendererFeature final : public engine::RenderFeature {
 public:
  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;

  PerObjectShadowResolveSettings perObjectShadowResolveSettings;
  BOOST_DESCRIBE_CLASS(PerObjectShadowResolveRendererFeature, (engine::RenderFeature),
                       (perObjectShadowResolveSettings), (), ())

 private:
  // Empty before create and after dispose, so addPasses must come between them.
  Ref<PerObjectShadowResolvePass> perObjectShadowResolvePass_;
};

}  // namespace client::Vorn::RenderFeature
