/*
 * Builds the resolve pass from its settings and queues it for the cameras that PerObjectShadowPass
 * accepts.
 */
#include "client/render/shadows/per_object_shadow_resolve_renderer_feature.h"

#include "client/render/shadows/per_object_shadow_pass.h"
#include "engine/base/record.h"

namespace client::Vorn::RenderFeature {

void PerObjectShadowResolveRendererFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  perObjectShadowResolvePass_ = New<PerObjectShadowResolvePass>(perObjectShadowResolveSettings);
}

void PerObjectShadowResolveRendererFeature::addPasses(engine::PassList& passes,
                                                      const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  // The atlas feature uses the same test, so both pick the same cameras. With different tests this
  // pass could read slices that were fitted to another camera.
  if (PerObjectShadowPass::IsFor(*frame)) passes.push_back(perObjectShadowResolvePass_);
}

void PerObjectShadowResolveRendererFeature::dispose() { perObjectShadowResolvePass_ = none; }

REGISTER_TYPE(PerObjectShadowResolveRendererFeature);

}  // namespace client::Vorn::RenderFeature
