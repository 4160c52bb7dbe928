/*
 * Draws a full-screen fog material after the sky for base cameras that have the feature bit set.
 * create makes the pass, and with it the material from the configured shader; addPasses queues the
 * pass, and execute records the single draw.
 */
#include "client/world/fog/kfog_render_pass_feature.h"

#include "client/render/features/enum_feature_mask.h"
#include "client/render/features/pass_material.h"
#include "engine/base/record.h"
#include "engine/graphics/material.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;

}  // namespace

class KFogRenderPassFeature::ScreenSpaceFogPass final : public engine::RenderPass {
 public:
  explicit ScreenSpaceFogPass(const Ref<engine::Shader>& shader)
      : RenderPass("Screen Space Fog", engine::DrawEvent::AfterSky),
        material_(PassMaterial(shader, "KFogRenderPassFeature")) {}

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    // When no material could be made, the pass stays in the queue but records nothing, and the
    // picture is left as it was.
    if (!material_) return;
    auto buffer = New<engine::CommandBuffer>(name());
    buffer->drawScreen(material_);
    context->execute(buffer);
  }
  BOOST_DESCRIBE_CLASS(ScreenSpaceFogPass, (engine::RenderPass), (), (), ())

 private:
  Ref<engine::Material> material_;
};

REGISTER_TYPE(KFogRenderPassFeature);
LUA_EXPOSE(KFogRenderPassFeature::ScreenSpaceFogPass);

void KFogRenderPassFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  // The shader is read only here, so another one in m_Settings needs a new call of create.
  pass_ = New<ScreenSpaceFogPass>(m_Settings.screenSpaceShader);
}

void KFogRenderPassFeature::addPasses(engine::PassList& passes,
                                      const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  bool wanted = camera.features & EnumFeatureMask::ScreenSpaceFog;
  // Both conditions must hold: a camera of another kind gets no fog from this feature, even with
  // the bit set.
  if (wanted && camera.kind == CameraSettings::Kind::Base) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
