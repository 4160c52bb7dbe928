#pragma once
#include "client/render/shadows/per_object_shadow_resolve_settings.h"
#include "engine/graphics/property_block.h"
#include "engine/pipeline/render_pass.h"

namespace client::Vorn::RenderFeature {

// Darkens the picture where the shadows of single objects fall, all of them in one draw.
class PerObjectShadowResolvePass final : public engine::RenderPass {
 public:
  explicit PerObjectShadowResolvePass(const PerObjectShadowResolveSettings& settings);

  void configure(const Ref<engine::CommandBuffer>& buffer,
                 const engine::RenderTexture::Description& camera) override;
  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;
  BOOST_DESCRIBE_CLASS(PerObjectShadowResolvePass, (engine::RenderPass), (), (), ())

 private:
  PerObjectShadowResolveSettings resolveSettings_;
  Ref<engine::PropertyBlock> block_ = New<engine::PropertyBlock>();
};

}  // namespace client::Vorn::RenderFeature
