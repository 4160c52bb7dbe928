/*
 * Draws single objects with the depth material into one atlas, with a viewport for each slice.
 * configure sizes and takes the atlas, then execute has the slices fitted to the camera before it
 * draws them. Both passes share the implementation through PerObjectShadowHelper, so the resolve
 * pass reads the same slices and matrices.
 */
#include "client/render/shadows/per_object_shadow_pass.h"

#include "client/render/shadows/per_object_shadow_helper.h"

namespace client::Vorn::RenderFeature {

using engine::CameraSettings;

PerObjectShadowPass::PerObjectShadowPass(const PerObjectShadowSettings& settings,
                                         engine::DrawEvent event)
    : RenderPass("PerObjectShadowPass", event), impl_(New<PerObjectShadowImpl>(settings)) {}

bool PerObjectShadowPass::IsFor(const engine::FrameData& frame) {
  return frame.settings->kind == CameraSettings::Kind::Base && frame.settings->externalShadow;
}

void PerObjectShadowPass::configure(const Ref<engine::CommandBuffer>& buffer,
                                    const engine::RenderTexture::Description& camera) {
  LUA_METHOD(configure, buffer, camera);
  // Comes before the early return, so that the resolve pass finds this atlas even while it has no
  // slices.
  PerObjectShadowHelper::Instance()->Impl(impl_);
  if (impl_->SliceDataList.empty()) return;
  impl_->SetupAtlasProperty();
  const char* atlas = PerObjectShadowImpl::s_PerObjectShadowAtlas;
  buffer->takeTarget(atlas, {impl_->AtlasResolution, 16, engine::RenderTexture::Format::Depth});
  drawInto(atlas, engine::Color::black);
}

void PerObjectShadowPass::execute(const Ref<engine::DrawContext>& context,
                                  const Ref<engine::FrameData>& frame) {
  LUA_METHOD(execute, context, frame);
  if (!impl_->ShouldEvenRender()) return;
  // ValidList and its matrices fit this camera only after this call, so it has to precede the
  // loop.
  impl_->SetupRenderingData(frame);
  auto buffer = New<engine::CommandBuffer>(name());
  buffer->beginScope(name());
  for (const Ref<SliceData>& slice : impl_->ValidList) {
    if (!slice->ShouldRender()) continue;
    buffer->setViewport(slice->place);
    buffer->setMatrices(slice->shadowViewMatrix, slice->shadowProjMatrix);
    for (const Ref<engine::Renderer>& renderer : slice->renderers) {
      if (renderer && renderer->running()) buffer->draw(renderer, impl_->Settings.depthMaterial);
    }
  }
  // The loop leaves the light's matrices in place, and later drawing needs the camera's.
  buffer->setMatrices(frame->view, frame->projection);
  buffer->endScope(name());
  context->execute(buffer);
}

}  // namespace client::Vorn::RenderFeature
