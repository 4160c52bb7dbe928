/*
 * Adds the ground shadow pass to the frames of cameras that ask for it. create builds the pass
 * from the settings and registers this feature in the shared K_Params, through which Clear can
 * release the shadow map from outside. addPasses lets the pass set itself up first, and adds it
 * only if that works.
 */
#include "client/render/shadows/kdirection_shadow_feature_render.h"

#include "client/render/shadows/kdirection_shadow_caster_pass.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {

using engine::CameraSettings;

REGISTER_TYPE(KDirectionShadowFeatureRender);

void KDirectionShadowParams::Clear() {
  LUA_METHOD(Clear);
  if (feature) feature->Cleanup();
}

Ref<KDirectionShadowParams> KDirectionShadowFeatureRender::K_Params() {
  LUA_STATIC_GET(KDirectionShadowFeatureRender, K_Params);
  return IManualUpdate::Only<KDirectionShadowParams>();
}

KDirectionShadowFeatureRender::KDirectionShadowFeatureRender() = default;
KDirectionShadowFeatureRender::~KDirectionShadowFeatureRender() = default;

void KDirectionShadowFeatureRender::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  engine::Plane ground = engine::Plane::through(m_Settings.plane.pos, m_Settings.plane.normal);
  casterPass_ =
      New<KDirectionShadowCasterPass>(m_Settings.renderPassEvent, ground, m_Settings.offset);
  K_Params()->feature = Ref(this);
}

void KDirectionShadowFeatureRender::dispose() { Cleanup(); }

void KDirectionShadowFeatureRender::Cleanup() {
  LUA_METHOD(Cleanup);
  if (casterPass_) casterPass_->ReleaseShadowTexture();
}

void KDirectionShadowFeatureRender::addPasses(engine::PassList& passes,
                                              const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& settings = *frame->settings;
  if (settings.kind != CameraSettings::Kind::Base || !settings.externalShadow) return;
  if (!casterPass_->Setup(frame)) return;
  // In manual mode the old map is shown until K_Params is valid; in another mode a new one is
  // drawn. This has to be settled before the pass runs.
  casterPass_->Keep(m_Settings.updateMode == UpdateFeatureMode::Manual && !K_Params()->Valid());
  passes.push_back(casterPass_);
}

}  // namespace client::Vorn::Rendering
