#pragma once
#include "client/render/shadows/per_object_shadow_pass.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::RenderFeature {

// Draws the shadows of single objects into an atlas. PerObjectShadowResolveRendererFeature then
// darkens the picture by it.
class PerObjectShadowRendererFeature final : public engine::RenderFeature {
 public:
  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;

  engine::DrawEvent renderPassEvent = engine::DrawEvent::AfterShadows;
  PerObjectShadowSettings perObjectShadowSettings;
  BOOST_DESCRIBE_CLASS(PerObjectShadowRendererFeature, (engine::RenderFeature),
                       (renderPassEvent, perObjectShadowSettings), (), ())

 private:
  Ref<PerObjectShadowPass> perObjectShadowPass_;
};

}  // namespace client::Vorn::RenderFeature
