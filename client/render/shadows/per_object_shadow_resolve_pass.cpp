/*
 * Darkens the picture, or a texture of the camera's size, by the atlas that PerObjectShadowPass
 * has drawn. execute fetches the implementation from PerObjectShadowHelper and draws a cube for
 * each shadow, stretched over the room that the shadow may darken. It has to run after the atlas
 * pass, because it reads the matrices that were fitted there.
 */
#include "client/render/shadows/per_object_shadow_resolve_pass.h"

#include "client/render/shadows/per_object_shadow_helper.h"

namespace client::Vorn::RenderFeature {

using engine::ShaderName;

PerObjectShadowResolvePass::PerObjectShadowResolvePass(
    const PerObjectShadowResolveSettings& settings)
    : RenderPass("PerObjectShadowResolvePass", settings.renderPassEvent),
      resolveSettings_(settings) {}

void PerObjectShadowResolvePass::configure(const Ref<engine::CommandBuffer>& buffer,
                                           const engine::RenderTexture::Description& camera) {
  LUA_METHOD(configure, buffer, camera);
  if (!resolveSettings_.resolveToRenderTexture) return;
  const char* map = "_ScreenSpaceShadowMap";
  buffer->takeTarget(map, {camera.size, 0, resolveSettings_.renderTextureFormat});
  drawInto(map, engine::Color::white);  // white means no shadow
}

void PerObjectShadowResolvePass::execute(const Ref<engine::DrawContext>& context,
                                         const Ref<engine::FrameData>& frame) {
  LUA_METHOD(execute, context, frame);
  static const ShaderName worldToUV = "_WorldToUVMatrix", slices = "_SliceUVOffsetExtend",
                          texelSize = "_PerObjectShadowAtlasTexelSize", color = "_ShadowColor";
  const Ref<engine::Material>& material = resolveSettings_.resolveMat;
  Ref<PerObjectShadowImpl> impl = PerObjectShadowHelper::Instance()->Impl();
  if (!material || !impl || !impl->ShouldEvenRender()) return;
  // Clearing the flag here hands a new colour to the material once, even when no slice is in view.
  // Whoever raises the flag must have set ShadowColor.
  if (std::exchange(impl->ShadowColorChanged, false)) material->set(color, *impl->ShadowColor);
  if (impl->WorldToAtlasUVMatrixArray().empty()) return;

  // These arrays and the frustum matrices must keep the same order, as the draw below makes one
  // instance for each matrix.
  block_->set(worldToUV, impl->WorldToAtlasUVMatrixArray());
  block_->set(slices, impl->SliceUVOffsetExtendArray());
  engine::Vec2 texel = impl->TexelSize();
  auto buffer = New<engine::CommandBuffer>(name());
  buffer->beginScope(name());
  buffer->setGlobal(texelSize, engine::Vec4{texel.x, texel.y, 0, 0});
  buffer->drawInstanced(PerObjectShadowImpl::FrustumCube(), impl->FrustumLocalToWorldMatrixArray(),
                        material, 0, 0, block_);
  buffer->endScope(name());
  context->execute(buffer);
}

}  // namespace client::Vorn::RenderFeature
