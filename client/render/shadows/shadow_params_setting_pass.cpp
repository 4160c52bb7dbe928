/*
 * Hands the main light's shadow settings to the shaders through one command buffer, filled from
 * the parameters that KMixDirectionShadowFeatureRender shares. For each frame, execute picks how
 * shadows are read, straight from the map or from screen space, and then lets the parameters add
 * their own values and work. frameCleanup switches the screen-space way off again.
 */
#include "client/render/shadows/shadow_params_setting_pass.h"

#include "client/render/shadows/kmix_direction_shadow_feature_render.h"

namespace client::Vorn::Rendering {

using engine::CommandBuffer;

ShadowParamsSettingPass::ShadowParamsSettingPass()
    : RenderPass(" Shadow Params", engine::DrawEvent::BeforeShadows) {
  LUA_CONSTRUCTOR(ShadowParamsSettingPass);
}

void ShadowParamsSettingPass::execute(const Ref<engine::DrawContext>& context,
                                      const Ref<engine::FrameData>& frame) {
  LUA_METHOD(execute, context, frame);
  Ref<KMixDirectionShadowParams> shadow = KMixDirectionShadowFeatureRender::K_Params();
  // While no shadows are drawn, an old shadow map may still be there, so shaders are told not to
  // read it.
  bool hasMap = shadow->supportsMainLightShadows && frame->shadows.mainLight;
  // At most one way is on: this flag sets the global to 1 and keeps the keyword off, and without a
  // map both are off.
  bool onScreen = hasMap && shadow->useScreenSpaceShadow;
  auto buffer = New<CommandBuffer>(name());
  buffer->setKeyword("_MAIN_LIGHT_SHADOWS", hasMap && !onScreen);
  buffer->setKeyword("_SHADOWS_SOFT", shadow->supportsSoftShadows);
  buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", onScreen ? 1 : -1);
  shadow->Push(*buffer, shadow->supportsSoftShadows);
  // Has to follow Push, which sets the same global to the stored strength; the later zeros win.
  if (!hasMap) buffer->setGlobal("_MainLightShadowParams", engine::Vec4());
  buffer->setGlobal("_ShadowBias", shadow->shadowBias);
  buffer->setGlobal("_LightDirection", shadow->lightDirection);
  context->execute(buffer);
  shadow->Execute(context, frame);
}

void ShadowParamsSettingPass::frameCleanup(const Ref<CommandBuffer>& buffer) {
  LUA_METHOD(frameCleanup, buffer);
  buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", -1);
}

}  // namespace client::Vorn::Rendering
