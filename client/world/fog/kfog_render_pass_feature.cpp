#include "client/world/fog/kfog_render_pass_feature.h"

#include "client/core/logger.h"
#include "client/render/features/enum_feature_mask.h"
#include "engine/base/record.h"
#include "engine/graphics/material.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;

class ScreenSpaceFogPass final : public engine::RenderPass {
 public:
  explicit ScreenSpaceFogPass(const Ref<engine::Shader>& shader)
      : RenderPass("Screen Space Fog", engine::DrawEvent::AfterSky) {
    if (shader) {
      material_ = New<engine::Material>(shader);
      return;
    }
    Logger::LogError(
        "Missing shader. KFogRenderPassFeature render pass will not execute. Check for missing "
        "reference in the renderer resources.");
  }

  void execute(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>&) override {
    if (!material_) return;
    auto buffer = New<engine::CommandBuffer>(name());
    buffer->drawScreen(material_);
    context->execute(buffer);
  }

 private:
  Ref<engine::Material> material_;
};

}  // namespace

REGISTER_TYPE(KFogRenderPassFeature);

void KFogRenderPassFeature::create(const Ref<engine::PipelineAsset>&) {
  pass_ = New<ScreenSpaceFogPass>(m_Settings.screenSpaceShader);
}

void KFogRenderPassFeature::addPasses(engine::PassList& passes,
                                      const Ref<engine::FrameData>& frame) {
  const CameraSettings& camera = *frame->settings;
  bool wanted = camera.features & EnumFeatureMask::ScreenSpaceFog;
  if (wanted && camera.kind == CameraSettings::Kind::Base) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
