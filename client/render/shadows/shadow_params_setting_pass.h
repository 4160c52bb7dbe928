#pragma once
#include "client/core/object.h"
#include "engine/pipeline/render_pass.h"

namespace client::Vorn::Rendering {

// Tells the shaders of the world's camera how to read the map that the shadow camera has drawn.
class ShadowParamsSettingPass final : public engine::RenderPass {
 public:
  ShadowParamsSettingPass();

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;
  void frameCleanup(const Ref<engine::CommandBuffer>& buffer) override;
  BOOST_DESCRIBE_CLASS(ShadowParamsSettingPass, (engine::RenderPass), (), (), ())
};

}  // namespace client::Vorn::Rendering
