/*
 * Adds the passes by which a camera draws its clear, sky, shadow map, surfaces, texture copies,
 * grading and final scaling. addOwnPasses chooses among them by the camera's way of clearing, its
 * settings, the pipeline asset and the common picture settings. The passes are made anew at each
 * call, so what one remembers, such as whether a shadow map was drawn, holds for one camera and
 * frame. Nothing is drawn while the list is built. Later a pass either fills a command buffer and
 * hands it to the context, or has the context draw surfaces directly. Where two passes share an
 * event, the order of adding decides which runs first.
 */
#include "engine/pipeline/own_passes.h"

#include "engine/painting/brush.h"
#include "engine/pipeline/frame_draws.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/pipeline/picture_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/shadows.h"

namespace engine {
namespace {

// Queues 0 to 2500 belong to the opaque pass and 2501 to 5000 to the transparent one, so no queue
// is drawn twice or left out between them.
constexpr int lastOpaque = 2500;
constexpr int lastQueue = 5000;

// A moment after all that features do at that event.
constexpr DrawEvent after(DrawEvent event) {
  // The sum needn't be a named event: one numbered 300 would give 325. The cast keeps it usable
  // for sorting.
  return static_cast<DrawEvent>(static_cast<int>(event) + 25);
}

// Makes one of the pipeline's own materials.
Ref<Material> builtin(const std::string& name) {
  auto material = New<Material>();
  material->setName(name);
  return material;
}

// Clears the depth and, when the camera wants it, the colours before drawing. The sky covers all
// colours by itself.
class ClearPass final : public RenderPass {
 public:
  ClearPass() : RenderPass("clear", DrawEvent{}) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    auto buffer = New<CommandBuffer>(name());
    // The depth is cleared in any case. Colours are kept for cameras that aren't base cameras,
    // because these draw over a picture that is already there.
    bool colors = frame->settings->kind == CameraSettings::Kind::Base &&
                  frame->camera->clear == Camera::Clear::Color;
    buffer->clearTarget(true, colors, frame->camera->background);
    context->execute(buffer);
  }
};

class SkyPass final : public RenderPass {
 public:
  SkyPass() : RenderPass("sky", after(DrawEvent::BeforeSky)) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>&) override {
    auto buffer = New<CommandBuffer>(name());
    buffer->drawScreen(builtin("sky"), 0);
    context->execute(buffer);
  }
};

class SurfacePass final : public RenderPass {
 public:
  // Both ends of the queue range belong to the pass, which is why the transparent one starts at
  // lastOpaque + 1.
  SurfacePass(const char* name, DrawEvent event, int queueMin, int queueMax)
      : RenderPass(name, event), filter_{Shader::surface, queueMin, queueMax} {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    Brush::beginSurfaces();
    context->draw(frame, filter_);
    // Draws kept in FrameDraws go through the same filter, so they land in the pass that fits
    // their queue, after those of the scene.
    FrameDraws::draw(context, *frame, filter_);
  }

 private:
  DrawFilter filter_;
};

// Draws the main light's shadow map, for cameras that don't get it from a feature.
class MainShadowPass final : public RenderPass {
 public:
  MainShadowPass() : RenderPass("main light shadow", after(DrawEvent::BeforeShadows)) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    const FrameData::Shadows& shadows = frame->shadows;
    Vec2i size{shadows.width, shadows.height};
    Ref<Light> light = frame->lights.at(frame->mainLight);
    // When nothing casts a shadow, or no slice fits below, the keyword stays off and drawn_ stays
    // false, so the cleanup has nothing to undo.
    if (!frame->hasCasters(frame->mainLight)) return;
    auto slice =
        fitDirectional(*frame, frame->mainLight, largestTile(size, 1), light->shadowNearPlane);
    if (!slice) return;
    auto buffer = New<CommandBuffer>(name());
    buffer->takeTarget(map, {size, 16, RenderTexture::Format::Depth});
    buffer->setTarget(map);
    buffer->clearTarget(true, false, {});
    Vec4 bias = casterBias(*frame, frame->mainLight, slice->projection, slice->resolution);
    setCasterConstants(*buffer, *light, bias);
    // This executes and empties the buffer, so the target, the clearing and the constants must be
    // in it before. What is added afterwards needs the second execute below.
    drawSlice(context, buffer, frame, *slice, frame->mainLight);
    buffer->setGlobal("_MainLightWorldToShadow", std::vector<Mat4>{slice->worldToMap});
    buffer->setKeyword(keyword, true);
    context->execute(buffer);
    drawn_ = true;
  }
  void frameCleanup(const Ref<CommandBuffer>& buffer) override {
    // Turned off again after the camera has drawn, so that the next camera doesn't read a shadow
    // map that was fitted to this one.
    if (drawn_) buffer->setKeyword(keyword, false);
  }

 private:
  static constexpr const char* map = "_MainLightShadowmapTexture";
  static constexpr const char* keyword = "_MAIN_LIGHT_SHADOWS";
  bool drawn_ = false;
};

// Copies the picture or its depth as it is at this moment, so that shaders can read it.
class KeepPass final : public RenderPass {
 public:
  KeepPass(const char* name, DrawEvent event, const char* target, RenderTexture::Format format)
      : RenderPass(name, event), target_(target), format_(format) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    auto buffer = New<CommandBuffer>(name());
    buffer->takeTarget(target_, {frame->target.size, 0, format_});
    buffer->copy({}, target_);
    context->execute(buffer);
  }

 private:
  // Only the pointer is kept, so the name must outlive the pass. A string literal does.
  const char* target_;
  RenderTexture::Format format_;
};

class GradingPass final : public RenderPass {
 public:
  GradingPass() : RenderPass("grading", after(DrawEvent::BeforeGrading)) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    auto buffer = New<CommandBuffer>(name());
    Ref<Bloom> bloom = Volume::blended<Bloom>();
    // The blended group exists even without volumes. Its intensity is then 0, so no glow is drawn
    // until a volume switches on a value above 0.
    if (pictureSettings().bloom && bloom->intensity.value > 0) {
      buffer->drawScreen(builtin(bloom->optimized.value ? "optimized bloom" : "bloom"), 0);
    }
    const FrameData::Grading& grading = frame->grading;
    // The lookup comes after the glow, so the glow is graded along with the rest of the picture.
    // Without a lookup texture the colours stay as they are.
    if (grading.lookup) {
      buffer->setGlobal("_InternalLut", grading.lookup);
      buffer->drawScreen(builtin("color lookup"), 0);
    }
    context->execute(buffer);
  }
};

// Brings the finished picture to where it belongs, when it has another resolution or rough edges.
class FinalPass final : public RenderPass {
 public:
  FinalPass() : RenderPass("final", after(DrawEvent::AfterGrading)) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    bool smooth = frame->settings->smoothing != CameraSettings::Smoothing::None;
    auto buffer = New<CommandBuffer>(name());
    buffer->drawScreen(builtin(smooth ? "smooth edges" : "scaling"), 0);
    context->execute(buffer);
  }
};

// A target of 960 by 540 for a camera that covers 1920 by 1080 pixels needs the pass, and so does
// any smoothing at equal sizes. The camera's wish to skip it goes before both.
bool needsFinalPass(const FrameData& frame) {
  if (frame.settings->skipFinalPass) return false;
  Rect full = frame.camera->pixelRect();
  Vec2i size{toInt(full.width), toInt(full.height)};
  return frame.target.size != size || frame.settings->smoothing != CameraSettings::Smoothing::None;
}

}  // namespace

void addOwnPasses(PassList& passes, const Ref<FrameData>& frame) {
  const CameraSettings& settings = *frame->settings;
  if (settings.shadowProxy) return;
  bool isBase = settings.kind == CameraSettings::Kind::Base;
  Camera::Clear clear = frame->camera->clear;
  // A camera that clears with the sky gets this pass, too, but then it clears just the depth.
  if (clear != Camera::Clear::Nothing) passes.push_back(New<ClearPass>());
  // The sky shares its event with the copy of the opaque picture below. It has to be added first
  // so that the copy contains it.
  if (clear == Camera::Clear::Sky && isBase) passes.push_back(New<SkyPass>());
  if (frame->shadows.mainLight && !settings.externalShadow) passes.push_back(New<MainShadowPass>());
  passes.push_back(New<SurfacePass>("opaque", after(DrawEvent::BeforeOpaques), 0, lastOpaque));
  passes.push_back(New<SurfacePass>("transparent", after(DrawEvent::BeforeTransparents),
                                    lastOpaque + 1, lastQueue));
  Ref<PipelineAsset> asset = PipelineAsset::current();
  // The asset and the camera must both want the depth texture. Without an asset there is none.
  if (asset && asset->depthTexture && settings.depthTexture) {
    passes.push_back(New<KeepPass>("depth texture", after(DrawEvent::AfterOpaques),
                                   "_CameraDepthTexture", RenderTexture::Format::Depth));
  }
  // The common settings can stand in for the asset here, but the camera's own setting can still
  // refuse the copy.
  bool keepsOpaque = pictureSettings().opaqueTexture || (asset && asset->opaqueTexture);
  if (keepsOpaque && settings.opaqueTexture) {
    passes.push_back(New<KeepPass>("opaque texture", after(DrawEvent::BeforeSky),
                                   "_CameraOpaqueTexture", RenderTexture::Format::Color32));
  }
  if (isBase) passes.push_back(New<GradingPass>());
  if (needsFinalPass(*frame)) passes.push_back(New<FinalPass>());
}

}  // namespace engine
