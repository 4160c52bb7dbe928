#include "client/render/shadows/kdirection_shadow_feature_render.h"

#include "client/render/shadows/kdirection_shadow_caster_pass.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {

using engine::CameraSettings;

REGISTER_TYPE(KDirectionShadowFeatureRender);
LUA_EXPOSE(KDirectionShadowFeatureRender);

KDirectionShadowParams& KDirectionShadowFeatureRender::K_Params() {
  static auto& params = engine::Loop::untilEnd<KDirectionShadowParams>();
  return params;
}

KDirectionShadowFeatureRender::KDirectionShadowFeatureRender() = default;
KDirectionShadowFeatureRender::~KDirectionShadowFeatureRender() = default;

void KDirectionShadowFeatureRender::create(const Ref<engine::PipelineAsset>&) {
  engine::Plane ground = engine::Plane::through(m_Settings.plane.pos, m_Settings.plane.normal);
  casterPass_ =
      New<KDirectionShadowCasterPass>(m_Settings.renderPassEvent, ground, m_Settings.offset);
}

void KDirectionShadowFeatureRender::dispose() { casterPass_->ReleaseShadowTexture(); }

void KDirectionShadowFeatureRender::addPasses(engine::PassList& passes,
                                              const Ref<engine::FrameData>& frame) {
  const CameraSettings& settings = *frame->settings;
  if (settings.kind != CameraSettings::Kind::Base || !settings.externalShadow) return;
  if (!casterPass_->Setup(*frame)) return;
  casterPass_->Keep(m_Settings.updateMode == UpdateFeatureMode::Manual && !K_Params().Valid());
  passes.push_back(casterPass_);
}

}  // namespace client::Vorn::Rendering
