#include "client/render/shadows/kmix_direction_shadow_feature_render.h"

#include "client/render/features/enum_feature_mask.h"
#include "client/render/shadows/kmix_direction_shadow_caster_pass.h"
#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::Rendering {

using engine::CommandBuffer;
using engine::FrameData;

REGISTER_TYPE(KMixDirectionShadowFeatureRender);
LUA_EXPOSE(KMixDirectionShadowFeatureRender);

namespace {

constexpr int LayerBit(int layer) { return static_cast<int>(1u << ((layer - 1) & 31)); }

// Tells the world's camera how to read the map.
class ShadowParamsSettingPass final : public engine::RenderPass {
 public:
  ShadowParamsSettingPass() : RenderPass(" Shadow Params", engine::DrawEvent::BeforeShadows) {}

  void execute(const Ref<engine::DrawContext>& context, const Ref<FrameData>& frame) override {
    const KMixDirectionShadowParams& shadow = KMixDirectionShadowFeatureRender::K_Params();
    // Where none are drawn, an old map may still be there.
    bool hasMap = shadow.supportsMainLightShadows && frame->shadows.mainLight;
    bool onScreen = hasMap && shadow.useScreenSpaceShadow;
    auto buffer = New<CommandBuffer>(name());
    buffer->setKeyword("_MAIN_LIGHT_SHADOWS", hasMap && !onScreen);
    buffer->setKeyword("_SHADOWS_SOFT", shadow.supportsSoftShadows);
    buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", onScreen ? 1 : -1);
    shadow.Push(*buffer, shadow.supportsSoftShadows);
    if (!hasMap) buffer->setGlobal("_MainLightShadowParams", engine::Vec4());
    buffer->setGlobal("_ShadowBias", shadow.shadowBias);
    buffer->setGlobal("_LightDirection", shadow.lightDirection);
    context->execute(buffer);
    shadow.Execute(context, frame);
  }
  void frameCleanup(const Ref<CommandBuffer>& buffer) override {
    buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", -1);
  }
};

}  // namespace

KMixDirectionShadowParams& KMixDirectionShadowFeatureRender::K_Params() {
  static auto& params = engine::Loop::untilEnd<KMixDirectionShadowParams>();
  return params;
}

KMixDirectionShadowFeatureRender::KMixDirectionShadowFeatureRender() = default;
KMixDirectionShadowFeatureRender::~KMixDirectionShadowFeatureRender() = default;

void KMixDirectionShadowFeatureRender::create(const Ref<engine::PipelineAsset>&) {
  casterPass_ =
      New<KMixDirectionShadowCasterPass>(m_Settings.renderPassEvent, m_Settings.CopyDepthShader);
  K_Params().useScreenSpaceShadow = m_Settings.useScreenSpaceShadow;
  K_Params().immediately = true;
}

void KMixDirectionShadowFeatureRender::dispose() {
  casterPass_->ReleaseShadowTexture();
  casterPass_->ReleaseBaseShadowMap();
}

void KMixDirectionShadowFeatureRender::addPasses(engine::PassList& passes,
                                                 const Ref<FrameData>& frame) {
  const KMixDirectionShadowParams& shadow = K_Params();
  if (!(frame->settings->features & EnumFeatureMask::KMixDirectionShadow)) return;
  if (engine::device().runsAsGame && frame->camera == shadow.mainCamera) {
    passes.push_back(New<ShadowParamsSettingPass>());
    return;
  }
  if (!frame->settings->shadowProxy || frame->camera != shadow.shadowCamera) return;
  if (!shadow.MainLight || !shadow.DynamicLight) return;
  if (!shadow.supportsMainLightShadows || !shadow.MainLight->object()->activeInHierarchy()) return;
  if (NeedsMap(*frame)) passes.push_back(casterPass_);
}

bool KMixDirectionShadowFeatureRender::NeedsMap(const FrameData& frame) {
  KMixDirectionShadowParams& shadow = K_Params();
  EnumShadowPassType type = ChooseType();
  shadow.UpdateAll = shadow.Valid() || casterPass_->LacksBaseMap() ||
                     m_Settings.updateFeatureMode == UpdateFeatureMode::PerFrame;
  // After a change the still scene is drawn in the next frame, too.
  if (std::exchange(lastType_, type) != type) shadow.immediately = true;
  if (shadow.UpdateAll) return casterPass_->Setup(frame);
  return shadow.EnableDynamicPass && shadow.VailidDynamicPass() && casterPass_->IsValid();
}

// Tells the lights which casters are theirs.
KMixDirectionShadowFeatureRender::EnumShadowPassType KMixDirectionShadowFeatureRender::ChooseType()
    const {
  const KMixDirectionShadowParams& shadow = K_Params();
  int still = LayerBit(m_Settings.StaticShadowLayer);
  int moving = LayerBit(m_Settings.DynamicShadowLayer);
  if (m_Settings.mix && shadow.mix && shadow.EnableDynamicPass && shadow.DrawsMoving()) {
    shadow.MainLight->renderingLayers = still;
    shadow.DynamicLight->renderingLayers = moving;
    return EnumShadowPassType::Mix;
  }
  shadow.MainLight->renderingLayers = still | moving;
  return EnumShadowPassType::Static;
}

}  // namespace client::Vorn::Rendering
