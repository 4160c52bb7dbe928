/*
 * Queues the colour grading pass for base cameras that want grading, and tells it whether to
 * redraw its texture. The parameters outlive the feature and point to it weakly, so Clear works
 * without one too. Clear also asks for a redraw, since in manual mode nothing else would replace
 * the released texture.
 */
#include "client/render/features/kcolor_grading_lut_feature.h"

#include "client/render/features/kcolor_grading_lut_pass.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {

using engine::CameraSettings;

REGISTER_TYPE(KColorGradingLutFeature);

KColorGradingLutFeature::KColorGradingLutFeature() = default;
KColorGradingLutFeature::~KColorGradingLutFeature() = default;

void KColorGradingLutParams::Clear() {
  LUA_METHOD(Clear);
  if (feature) feature->Cleanup();
  immediately = true;
}

Ref<KColorGradingLutParams> KColorGradingLutFeature::K_Params() {
  LUA_STATIC_GET(KColorGradingLutFeature, K_Params);
  return IManualUpdate::Only<KColorGradingLutParams>();
}

void KColorGradingLutFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<KColorGradingLutPass>(m_Settings);
  K_Params()->feature = Ref(this);
  K_Params()->immediately = true;
}

void KColorGradingLutFeature::addPasses(engine::PassList& passes,
                                        const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  if (camera.kind != CameraSettings::Kind::Base || !camera.colorGrading) return;
  // In manual mode the first camera uses up the request, and later ones share its texture. In
  // per-frame mode Valid isn't called, so a request stays pending.
  pass_->_NeedReCalculate =
      m_Settings.updateMode == UpdateFeatureMode::PerFrame || K_Params()->Valid();
  passes.push_back(pass_);
}

void KColorGradingLutFeature::dispose() {
  // This must come first, since the texture is reached through pass_.
  Cleanup();
  pass_ = none;
}

void KColorGradingLutFeature::Cleanup() {
  LUA_METHOD(Cleanup);
  if (pass_) pass_->Cleanup();
}

}  // namespace client::Vorn::Rendering
