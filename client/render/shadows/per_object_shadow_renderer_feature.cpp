/*
 * Builds one atlas pass from the feature's settings and queues it for each camera that passes the
 * pass's own check.
 */
#include "client/render/shadows/per_object_shadow_renderer_feature.h"

#include "engine/base/record.h"

namespace client::Vorn::RenderFeature {

void PerObjectShadowRendererFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  // The pass copies the settings, so later changes to these fields show only after create runs
  // again.
  perObjectShadowPass_ = New<PerObjectShadowPass>(perObjectShadowSettings, renderPassEvent);
}

void PerObjectShadowRendererFeature::addPasses(engine::PassList& passes,
                                               const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  if (PerObjectShadowPass::IsFor(*frame)) passes.push_back(perObjectShadowPass_);
}

void PerObjectShadowRendererFeature::dispose() { perObjectShadowPass_ = none; }

REGISTER_TYPE(PerObjectShadowRendererFeature);

}  // namespace client::Vorn::RenderFeature
