#pragma once
#include "client/render/shadows/per_object_shadow_impl.h"
#include "engine/pipeline/render_pass.h"

namespace client::Vorn::RenderFeature {

// Draws the shadow atlas of single objects for one camera.
class PerObjectShadowPass final : public engine::RenderPass {
 public:
  PerObjectShadowPass(const PerObjectShadowSettings& settings, engine::DrawEvent event);

  // True for base cameras that get their shadows from render features.
  static bool IsFor(const engine::FrameData& frame);

  void configure(const Ref<engine::CommandBuffer>& buffer,
                 const engine::RenderTexture::Description& camera) override;
  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;
  BOOST_DESCRIBE_CLASS(PerObjectShadowPass, (engine::RenderPass), (), (), ())

 private:
  Ref<PerObjectShadowImpl> impl_;
};

}  // namespace client::Vorn::RenderFeature
