#include "client/render/features/kcolor_grading_lut_feature.h"

#include "client/render/features/kcolor_grading_lut_pass.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

using engine::CameraSettings;

REGISTER_TYPE(KColorGradingLutFeature);
LUA_EXPOSE(KColorGradingLutFeature);

KColorGradingLutFeature::KColorGradingLutFeature() = default;
KColorGradingLutFeature::~KColorGradingLutFeature() = default;

KColorGradingLutParams& KColorGradingLutFeature::K_Params() {
  static auto& params = engine::Loop::untilEnd<KColorGradingLutParams>();
  return params;
}

void KColorGradingLutFeature::create(const Ref<engine::PipelineAsset>&) {
  pass_ = New<KColorGradingLutPass>(m_Settings);
  K_Params().immediately = true;
}

void KColorGradingLutFeature::addPasses(engine::PassList& passes,
                                        const Ref<engine::FrameData>& frame) {
  const CameraSettings& camera = *frame->settings;
  if (camera.kind != CameraSettings::Kind::Base || !camera.colorGrading) return;
  pass_->_NeedReCalculate =
      m_Settings.updateMode == UpdateFeatureMode::PerFrame || K_Params().Valid();
  passes.push_back(pass_);
}

void KColorGradingLutFeature::dispose() {
  if (pass_) pass_->Cleanup();
  pass_ = none;
}

}  // namespace client::Vorn::Rendering
