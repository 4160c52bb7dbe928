/*
 * Draws the main light's shadow either into one map or, when mixing, into two. baseMap_ then holds
 * the still shadows and is redrawn only on UpdateAll, while map_ gets a copy of it with the moving
 * casters drawn on top. SetParams must come before the other calls, since they read the lights and
 * the mode from params_ and execute writes its results back there. DrawStill remembers the light's
 * direction, by which LacksBaseMap tells that the still shadows are out of date.
 */
#include "client/render/shadows/kmix_direction_shadow_caster_pass.h"

#include "client/render/features/krender_featrue_manager.h"
#include "client/render/features/pass_material.h"

namespace client::Vorn::Rendering {

using engine::Color;
using engine::CommandBuffer;
using engine::DrawContext;
using engine::FrameData;
using engine::Light;
using engine::Vec3;
using engine::Vec4;

namespace {

// The place of a light in the frame's list; -1 when it is gone or lights nothing.
int IndexOf(const Ref<Light>& light, const FrameData& frame) {
  if (!light) return -1;
  auto found = std::ranges::find(frame.lights, light);
  return found == frame.lights.end() ? -1 : static_cast<int>(found - frame.lights.begin());
}

}  // namespace

KMixDirectionShadowCasterPass::KMixDirectionShadowCasterPass(engine::DrawEvent event,
                                                             const Ref<engine::Shader>& copyDepth)
    : KShadowCasterPass("Render Mix Shadow", event), copyDepth_(PassMaterial(copyDepth)) {}

void KMixDirectionShadowCasterPass::SetParams(const Ref<KMixDirectionShadowParams>& params) {
  LUA_METHOD(SetParams, params);
  params_ = params;
}

bool KMixDirectionShadowCasterPass::Setup(const Ref<FrameData>& frame) {
  LUA_METHOD(Setup, frame);
  return Fit(*frame, IndexOf(params_->MainLight, *frame));
}

bool KMixDirectionShadowCasterPass::LacksBaseMap() const {
  LUA_METHOD(LacksBaseMap);
  // The directions are compared exactly, so the smallest turn of the light counts. MainLight must
  // be set when this is called.
  if (sunlight_ != params_->MainLight->transform()->forward()) return true;
  return !(params_->Mix() ? baseMap_ : map_);
}

void KMixDirectionShadowCasterPass::ConfigBaseShadowMap() {
  LUA_METHOD(ConfigBaseShadowMap);
  ConfigMap(baseMap_);
}
void KMixDirectionShadowCasterPass::ConfigMainLightShadowMap() {
  LUA_METHOD(ConfigMainLightShadowMap);
  ConfigMap(map_);
}
void KMixDirectionShadowCasterPass::ReleaseBaseShadowMap() {
  LUA_METHOD(ReleaseBaseShadowMap);
  KRenderFeatrueManager::LetGo(baseMap_);
}
void KMixDirectionShadowCasterPass::ReleaseShadowTexture() {
  LUA_METHOD(ReleaseShadowTexture);
  KRenderFeatrueManager::LetGo(map_);
}

void KMixDirectionShadowCasterPass::execute(const Ref<DrawContext>& context,
                                            const Ref<FrameData>& frame) {
  LUA_METHOD(execute, context, frame);
  KMixDirectionShadowParams& shadow = *params_;
  int mainLight = IndexOf(shadow.MainLight, *frame);
  int dynamicLight = IndexOf(shadow.DynamicLight, *frame);
  if (mainLight < 0) return;
  // Without mixing, still is true and moving false, so one map is drawn in full. With mixing,
  // still follows UpdateAll and moving follows DrawsMoving, and both may be true in one frame; the
  // still part then goes first, because DrawMoving copies it.
  bool mix = shadow.Mix(), still = shadow.UpdateAll || !mix, moving = mix && shadow.DrawsMoving();
  // The still map was released in this frame; the next one draws it.
  if (!still && !baseMap_) return;
  if (still) DrawStill(context, frame, mainLight);
  if (moving) DrawMoving(context, frame, dynamicLight);

  auto buffer = New<CommandBuffer>(name());
  buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", shadow.useScreenSpaceShadow ? 1 : -1);
  int light = moving && dynamicLight >= 0 ? dynamicLight : mainLight;
  // The cast assigns only the receiver part, so the lights and switches in the same object stay as
  // they are.
  static_cast<ShadowReceiverParams&>(shadow) = ReceiverParams(*frame, light, true);
  // When mixing without a valid dynamic pass, DrawStill has released map_, so the still map is
  // shown itself.
  ShowMap(*buffer, mix && !shadow.VailidDynamicPass() ? baseMap_ : map_);
  if (still) {
    SetKeywords(*buffer, *frame, mainLight);
    shadow.Push(*buffer, frame->shadows.soft);
  }
  context->execute(buffer);

  if (!mix || !still) return;
  // The flag is up only during this call, so Execute can tell it from other calls.
  shadow.updateBaseMap = true;
  shadow.Execute(context, frame);
  shadow.updateBaseMap = false;
}

void KMixDirectionShadowCasterPass::DrawStill(const Ref<DrawContext>& context,
                                              const Ref<FrameData>& frame, int light) {
  LUA_METHOD(DrawStill, context, frame, light);
  bool mix = params_->Mix();
  mix ? ConfigBaseShadowMap() : ConfigMainLightShadowMap();
  auto buffer = New<CommandBuffer>(name());
  buffer->setTarget(mix ? baseMap_ : map_);
  buffer->clearTarget(true, true, Color::black);
  context->execute(buffer);
  Draw(context, frame, light);
  sunlight_ = frame->lights.at(light)->transform()->forward();
  if (mix && !params_->VailidDynamicPass()) ReleaseShadowTexture();
}

void KMixDirectionShadowCasterPass::DrawMoving(const Ref<DrawContext>& context,
                                               const Ref<FrameData>& frame, int light) {
  LUA_METHOD(DrawMoving, context, frame, light);
  ConfigMainLightShadowMap();
  auto buffer = New<CommandBuffer>(name());
  buffer->setTarget(map_);
  CopyDepth(buffer, frame);
  context->execute(buffer);
  // Without a dynamic light the map keeps the copied still shadows and just lacks the moving ones.
  if (light >= 0) Draw(context, frame, light);
}

void KMixDirectionShadowCasterPass::CopyDepth(const Ref<CommandBuffer>& buffer,
                                              const Ref<FrameData>& frame) const {
  LUA_METHOD(CopyDepth, buffer, frame);
  if (!copyDepth_ || !copyDepth_->shader()) {
    buffer->clearTarget(true, true, Color::black);  // otherwise moving things leave trails
    return;
  }
  for (int samples : {2, 4, 8}) {
    // At most one keyword is on: 4 samples turn on _DEPTH_MSAA_4 and turn off the other two, and 1
    // sample turns off all three.
    buffer->setKeyword("_DEPTH_MSAA_" + std::to_string(samples), frame->target.samples == samples);
  }
  buffer->setGlobal("_ScaleBiasRT", frame->flipped ? Vec4{-1, 1, -1, 1} : Vec4{1, 0, 1, 1});
  buffer->setGlobal("_CameraDepthAttachment", baseMap_);
  // Raw depth is on only for the copy, since baseMap_ may later be shown as a shadow map itself.
  buffer->setRawDepth(baseMap_, true);
  buffer->drawScreen(copyDepth_, 0);
  buffer->setRawDepth(baseMap_, false);
}

void KMixDirectionShadowCasterPass::Draw(const Ref<DrawContext>& context,
                                         const Ref<FrameData>& frame, int light) const {
  LUA_METHOD(Draw, context, frame, light);
  params_->shadowBias = DrawCasters(context, frame, light, true);
  Vec3 toLight = -frame->lights.at(light)->transform()->forward();
  // This points towards the light, against its forward: a light shining along (0, -1, 0) gives (0,
  // 1, 0, 0).
  params_->lightDirection = {toLight.x, toLight.y, toLight.z, 0};
}

void KMixDirectionShadowCasterPass::frameCleanup(const Ref<CommandBuffer>& buffer) {
  LUA_METHOD(frameCleanup, buffer);
  // Back to the off value, so that what is drawn after this camera does not inherit the setting.
  buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", -1);
}

}  // namespace client::Vorn::Rendering
