#include "client/render/shadows/kmix_direction_shadow_caster_pass.h"

#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/base/log.h"

namespace client::Vorn::Rendering {

using engine::Color;
using engine::CommandBuffer;
using engine::DrawContext;
using engine::FrameData;
using engine::Light;
using engine::Vec3;
using engine::Vec4;

namespace {

KMixDirectionShadowParams& Params() { return KMixDirectionShadowFeatureRender::K_Params(); }

// -1 when it is gone or lights nothing.
int IndexOf(const Ref<Light>& light, const FrameData& frame) {
  if (!light) return -1;
  auto found = std::ranges::find(frame.lights, light);
  return found == frame.lights.end() ? -1 : static_cast<int>(found - frame.lights.begin());
}

}  // namespace

KMixDirectionShadowCasterPass::KMixDirectionShadowCasterPass(engine::DrawEvent event,
                                                             const Ref<engine::Shader>& copyDepth)
    : KShadowCasterPass("Render Mix Shadow", event) {
  if (copyDepth) {
    copyDepth_ = New<engine::Material>(copyDepth);
    copyDepth_->setName(copyDepth->name());
  } else {
    engine::Log::error(
        "Missing shader.  render pass will not execute. "
        "Check for missing reference in the renderer resources.");
  }
}

bool KMixDirectionShadowCasterPass::Setup(const FrameData& frame) {
  return Fit(frame, IndexOf(Params().MainLight, frame));
}

bool KMixDirectionShadowCasterPass::LacksBaseMap() const {
  return !(Params().Mix() ? baseMap_ : map_);
}

void KMixDirectionShadowCasterPass::execute(const Ref<DrawContext>& context,
                                            const Ref<FrameData>& frame) {
  KMixDirectionShadowParams& shadow = Params();
  int mainLight = IndexOf(shadow.MainLight, *frame);
  int dynamicLight = IndexOf(shadow.DynamicLight, *frame);
  if (mainLight < 0) return;
  bool mix = shadow.Mix(), still = shadow.UpdateAll || !mix, moving = mix && shadow.DrawsMoving();
  if (!still && !baseMap_) return;  // released in this frame: the next one draws it
  if (still) DrawStill(context, frame, mainLight);
  if (moving) DrawMoving(context, frame, dynamicLight);

  auto buffer = New<CommandBuffer>(name());
  buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", shadow.useScreenSpaceShadow ? 1 : -1);
  int light = moving && dynamicLight >= 0 ? dynamicLight : mainLight;
  static_cast<ShadowReceiverParams&>(shadow) = ReceiverParams(*frame, light, true);
  ShowMap(*buffer, mix && !shadow.VailidDynamicPass() ? baseMap_ : map_);
  if (still) {
    SetKeywords(*buffer, *frame, mainLight);
    shadow.Push(*buffer, frame->shadows.soft);
  }
  context->execute(buffer);

  if (!mix || !still) return;
  shadow.updateBaseMap = true;
  shadow.Execute(context, frame);
  shadow.updateBaseMap = false;
}

void KMixDirectionShadowCasterPass::DrawStill(const Ref<DrawContext>& context,
                                              const Ref<FrameData>& frame, int light) {
  bool mix = Params().Mix();
  Ref<engine::RenderTexture>& map = mix ? baseMap_ : map_;
  ConfigMap(map);
  auto buffer = New<CommandBuffer>(name());
  buffer->setTarget(map);
  buffer->clearTarget(true, true, Color::black);
  context->execute(buffer);
  Draw(context, frame, light);
  if (mix && !Params().VailidDynamicPass()) ReleaseShadowTexture();
}

void KMixDirectionShadowCasterPass::DrawMoving(const Ref<DrawContext>& context,
                                               const Ref<FrameData>& frame, int light) {
  ConfigMap(map_);
  auto buffer = New<CommandBuffer>(name());
  buffer->setTarget(map_);
  CopyDepth(*buffer, *frame);
  context->execute(buffer);
  if (light >= 0) Draw(context, frame, light);
}

void KMixDirectionShadowCasterPass::CopyDepth(CommandBuffer& buffer, const FrameData& frame) const {
  if (!copyDepth_ || !copyDepth_->shader()) {
    buffer.clearTarget(true, true, Color::black);  // else moving things would leave trails
    return;
  }
  for (int samples : {2, 4, 8}) {
    buffer.setKeyword("_DEPTH_MSAA_" + std::to_string(samples), frame.target.samples == samples);
  }
  buffer.setGlobal("_ScaleBiasRT", frame.flipped ? Vec4{-1, 1, -1, 1} : Vec4{1, 0, 1, 1});
  buffer.setGlobal("_CameraDepthAttachment", baseMap_);
  buffer.setRawDepth(baseMap_, true);
  buffer.drawScreen(copyDepth_, 0);
  buffer.setRawDepth(baseMap_, false);
}

void KMixDirectionShadowCasterPass::Draw(const Ref<DrawContext>& context,
                                         const Ref<FrameData>& frame, int light) const {
  Params().shadowBias = DrawCasters(context, frame, light, true);
  Vec3 toLight = -frame->lights.at(light)->transform()->forward();
  Params().lightDirection = {toLight.x, toLight.y, toLight.z, 0};
}

void KMixDirectionShadowCasterPass::frameCleanup(const Ref<CommandBuffer>& buffer) {
  buffer->setGlobal("_SCREEN_SPACE_SHADOW_ON", -1);
}

}  // namespace client::Vorn::Rendering
