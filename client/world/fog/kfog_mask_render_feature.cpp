/*
 * Swaps the global fog mask and main light shadow map for default textures when a base camera's
 * settings ask for it. create builds one pass from the settings, addPasses queues that same pass
 * for matching cameras, and execute records the changes into a command buffer. frameCleanup resets
 * only the mirror flag.
 */
#include "client/world/fog/kfog_mask_render_feature.h"

#include "client/render/features/enum_feature_mask.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;
using engine::CommandBuffer;

constexpr const char* noMirrorShadow = "_MIRROR_NO_SHADOW";

}  // namespace

class KFogMaskRenderFeature::KFogMaskRenderPass final : public engine::RenderPass {
 public:
  explicit KFogMaskRenderPass(const KFogMaskRenderFeature::Settings& settings)
      : RenderPass("Set FogMaskDefault", settings.renderPassEvent), settings_(settings) {}

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    auto buffer = New<CommandBuffer>(name());
    buffer->setGlobal("_FogMaskTex", settings_.defaultFogMask);
    buffer->setGlobal("_MainLightShadowmapTexture", settings_.defaultShadowMap);
    buffer->setKeyword("_MASK_ON", false);
    buffer->setGlobal(noMirrorShadow, 1);
    context->execute(buffer);
  }
  void frameCleanup(const Ref<CommandBuffer>& buffer) override {
    // Global values outlive the pass, so without this later shaders would go on reading the 1 that
    // execute has set.
    buffer->setGlobal(noMirrorShadow, -1);
  }
  BOOST_DESCRIBE_CLASS(KFogMaskRenderPass, (engine::RenderPass), (), (), ())

 private:
  // This is a copy, so changes to m_Settings take effect only when create builds a new pass.
  const KFogMaskRenderFeature::Settings settings_;
};

REGISTER_TYPE(KFogMaskRenderFeature);

void KFogMaskRenderFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<KFogMaskRenderPass>(m_Settings);
}

void KFogMaskRenderFeature::addPasses(engine::PassList& passes,
                                      const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  bool wanted = camera.features & EnumFeatureMask::FOGMASK;
  if (wanted && camera.kind == CameraSettings::Kind::Base) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
