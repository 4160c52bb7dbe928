/*
 * Decides for each camera which shadow pass joins its frame. The world's camera gets settingPass_;
 * the shadow camera gets casterPass_, provided that NeedsMap finds something to draw. Both passes
 * are made in create, which therefore has to run before addPasses. Lights, cameras and redraw
 * requests are shared through the parameters that K_Params answers. For the shadow camera, control
 * runs from addPasses to NeedsMap, and from there to ChooseType, which sets the lights' layers.
 */
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"

#include "client/render/features/enum_feature_mask.h"
#include "client/render/shadows/kmix_direction_shadow_caster_pass.h"
#include "client/render/shadows/shadow_params_setting_pass.h"
#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::Rendering {

using engine::FrameData;

REGISTER_TYPE(KMixDirectionShadowFeatureRender);

namespace {

// Layer 1 gives 1, layer 2 gives 2 and layer 3 gives 4. The mask keeps the shift within 0 to 31,
// since a negative or larger one would be undefined: layer 33 gives 1 again.
constexpr int LayerBit(int layer) { return static_cast<int>(1u << ((layer - 1) & 31)); }

}  // namespace

Ref<KMixDirectionShadowParams> KMixDirectionShadowFeatureRender::K_Params() {
  LUA_STATIC_GET(KMixDirectionShadowFeatureRender, K_Params);
  return IManualUpdate::Only<KMixDirectionShadowParams>();
}

KMixDirectionShadowFeatureRender::KMixDirectionShadowFeatureRender() = default;
KMixDirectionShadowFeatureRender::~KMixDirectionShadowFeatureRender() = default;

void KMixDirectionShadowFeatureRender::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  casterPass_ =
      New<KMixDirectionShadowCasterPass>(m_Settings.renderPassEvent, m_Settings.CopyDepthShader);
  settingPass_ = New<ShadowParamsSettingPass>();
  Ref<KMixDirectionShadowParams> shadow = K_Params();
  shadow->feature = Ref(this);
  shadow->useScreenSpaceShadow = m_Settings.useScreenSpaceShadow;
  shadow->immediately = true;
}

void KMixDirectionShadowFeatureRender::dispose() { Cleanup(); }

void KMixDirectionShadowFeatureRender::Cleanup() {
  LUA_METHOD(Cleanup);
  // Before create there is no pass, and so no map to release.
  if (!casterPass_) return;
  casterPass_->ReleaseShadowTexture();
  casterPass_->ReleaseBaseShadowMap();
}

void KMixDirectionShadowFeatureRender::addPasses(engine::PassList& passes,
                                                 const Ref<FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  Ref<KMixDirectionShadowParams> shadow = K_Params();
  if (!(frame->settings->features & EnumFeatureMask::KMixDirectionShadow)) return;
  if (engine::device().runsAsGame && frame->camera == shadow->mainCamera) {
    passes.push_back(settingPass_);
    return;
  }
  if (!frame->settings->shadowProxy || frame->camera != shadow->shadowCamera) return;
  // ChooseType uses both lights without asking whether they exist, so this test has to come before
  // NeedsMap.
  if (!shadow->MainLight || !shadow->DynamicLight) return;
  if (!shadow->supportsMainLightShadows || !shadow->MainLight->object()->activeInHierarchy())
    return;
  // NeedsMap already calls LacksBaseMap and Setup on the pass, so the parameters can't be set any
  // later.
  casterPass_->SetParams(shadow);
  if (NeedsMap(frame)) passes.push_back(casterPass_);
}

bool KMixDirectionShadowFeatureRender::NeedsMap(const Ref<FrameData>& frame) {
  LUA_METHOD(NeedsMap, frame);
  Ref<KMixDirectionShadowParams> shadow = K_Params();
  // This call is needed even if nothing is drawn, because it also sets the layers of the lights.
  EnumShadowPassType type = ChooseType();
  shadow->UpdateAll = shadow->Valid() || casterPass_->LacksBaseMap() ||
                      m_Settings.updateFeatureMode == UpdateFeatureMode::PerFrame;
  // When moving things begin or end to have a map of their own, the still scene is drawn in the
  // next frame, too.
  if (std::exchange(lastType_, type) != type) shadow->immediately = true;
  // A full update fits the map anew and draws only if Setup succeeds. Otherwise just the moving
  // things are drawn, with the fit of an earlier frame, which is why IsValid is asked.
  if (shadow->UpdateAll) return casterPass_->Setup(frame);
  return shadow->EnableDynamicPass && shadow->VailidDynamicPass() && casterPass_->IsValid();
}

// Decides whether moving things get a shadow map of their own, and tells the two lights which
// layers cast their shadows.
KMixDirectionShadowFeatureRender::EnumShadowPassType KMixDirectionShadowFeatureRender::ChooseType()
    const {
  LUA_METHOD(ChooseType);
  Ref<KMixDirectionShadowParams> shadow = K_Params();
  int still = LayerBit(m_Settings.StaticShadowLayer);
  int moving = LayerBit(m_Settings.DynamicShadowLayer);
  // With layers 1 and 2, Mix gives MainLight the mask 1 and DynamicLight the mask 2. If one of
  // these conditions fails, MainLight gets 3 and casts the shadows of both kinds.
  if (m_Settings.mix && shadow->mix && shadow->EnableDynamicPass && shadow->DrawsMoving()) {
    shadow->MainLight->renderingLayers = still;
    shadow->DynamicLight->renderingLayers = moving;
    return EnumShadowPassType::Mix;
  }
  shadow->MainLight->renderingLayers = still | moving;
  return EnumShadowPassType::Static;
}

}  // namespace client::Vorn::Rendering
