/*
 * Draws one camera of a frame as a sorted list of passes. draw() lets listeners run, gathers what
 * the passes need to know into a FrameData, collects the passes and runs them by their events,
 * then hands out the picture and cleans up. Much of this happens in guarded() stretches of its
 * own, and later steps test camera_ and frame_ again instead of relying on earlier ones. The
 * passes and the frame outlive draw(), because finishStack() needs them once more.
 */
#include "engine/pipeline/camera_drawing.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/painting/brush.h"
#include "engine/pipeline/own_passes.h"
#include "engine/pipeline/picture_settings.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// Draws a command buffer that somebody attached to the camera.
class AttachedPass final : public RenderPass {
 public:
  AttachedPass(const Ref<CommandBuffer>& buffer, DrawEvent event)
      : RenderPass(buffer->name(), event), buffer_(buffer) {}

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>&) override {
    context->execute(buffer_);
  }

 private:
  Ref<CommandBuffer> buffer_;
};

// The share of the full resolution at which a camera draws.
float resolution(const CameraSettings& settings) {
  // The forced common resolution beats the camera's own, which beats the ordinary common one. With
  // a common 0.5 that isn't forced and an own 0.8, the camera draws at 0.8.
  const PictureSettings& common = pictureSettings();
  if (common.forceCommonResolution) return common.resolution;
  if (settings.ownResolution) return settings.resolution;
  return common.commonResolution ? common.resolution : 1;
}

RenderTexture::Description targetOf(const Camera& camera, const CameraSettings& settings,
                                    const PipelineAsset& asset) {
  Rect full = camera.pixelRect();
  float part = resolution(settings);
  // A camera area of 1920 x 1080 at a resolution of 0.5 gives a target of 960 x 540.
  RenderTexture::Description target{{toInt(full.width * part), toInt(full.height * part)}, 24};
  if (asset.highRange) target.format = RenderTexture::Format::Half;
  target.samples = asset.samples;
  return target;
}

// Returns an index into the lights, or -1 if none is directional. The first of equally strong
// lights wins: intensities 1, 2, 2 give 1.
int strongest(const std::vector<Ref<Light>>& lights) {
  int found = -1;
  for (int i = 0; i < static_cast<int>(lights.size()); ++i) {
    if (lights[i]->kind != Light::Kind::Directional) continue;
    if (found < 0 || lights[i]->intensity > lights[found]->intensity) found = i;
  }
  return found;
}

FrameData::Shadows shadowsOf(const FrameData& frame, const PipelineAsset& asset) {
  const CameraSettings& settings = *frame.settings;
  FrameData::Shadows shadows;
  // Each of these can switch the shadows off. The index is tested before it is used, since it is
  // -1 without a directional light.
  shadows.mainLight = device().shadows && asset.mainLightShadows && settings.rendersShadows &&
                      frame.mainLight >= 0 &&
                      frame.lights[frame.mainLight]->shadows != Light::Shadows::None;
  shadows.soft = asset.softShadows;
  shadows.width = shadows.height = asset.shadowMapSize;
  shadows.distance = settings.ownShadowDistance ? settings.shadowDistance : asset.shadowDistance;
  return shadows;
}

// Fills the frame in an order that matters: shadowsOf() reads the settings, the lights and the
// index of the main light from the frame, so it comes after them.
Ref<FrameData> frameOf(const Ref<Camera>& camera) {
  auto frame = New<FrameData>();
  frame->camera = camera;
  frame->settings = camera->object()->get<CameraSettings>();
  // A camera without settings gets default ones, so the code below can use them without asking.
  if (!frame->settings) frame->settings = New<CameraSettings>();
  Ref<PipelineAsset> asset = PipelineAsset::current();
  if (!asset) {  // without settings of the pipeline, the simplest picture
    asset = New<PipelineAsset>();
    asset->mainLightShadows = asset->highRange = false;
  }
  frame->target = targetOf(*camera, *frame->settings, *asset);
  // Only a camera that draws into a texture is flipped, and only on devices whose texture
  // coordinates start at the top.
  frame->flipped = camera->target && device().features.graphicsUVStartsAtTop;
  frame->view = camera->viewMatrix();
  frame->projection = camera->projectionMatrix();
  frame->findRenderers();
  frame->lights = Light::all();
  frame->mainLight = strongest(frame->lights);
  frame->shadows = shadowsOf(*frame, *asset);
  frame->grading.highRange = asset->highRange;
  frame->grading.lookupSize = asset->gradingSize;
  return frame;
}

}  // namespace

CameraDrawing::CameraDrawing(const Ref<DrawContext>& context, const Ref<Camera>& camera)
    : context_(context), camera_(camera), name_(camera->name()) {}

void CameraDrawing::draw() {
  // The context's place is set aside and put back at the end, so a drawing that was under way
  // around this one finds its target and picture as they were.
  DrawContext::Place outer = std::exchange(context_->place_, {});
  Brush brush;
  context_->place_.picture = camera_->target ? context_->nameOf(camera_->target) : "screen";
  context_->beginPass(name_, "");
  guarded("begin of a camera", [&] { Rendering::onBeginCamera()(context_, camera_); });
  // Listeners have just run and may have changed things, so the camera is tested again before it
  // is used.
  if (camera_) {
    guarded("a camera's drawing", [&] {
      // If no frame can be made, frame_ stays null and passes_ stays empty: no pass runs without a
      // frame, and endCamera() is left out.
      frame_ = frameOf(camera_);
      brush.beginCamera(*frame_);
      collectPasses();
    });
    for (const Ref<RenderPass>& pass : passes_) run(pass);
    if (frame_) guarded("texts and shapes", [&] { brush.endCamera(*frame_); });
    handOutPicture();
    cleanUp();
  }
  // Comes after cleanUp(), whose buffers may still name targets that were taken.
  context_->releaseAllTaken();
  context_->place_ = std::move(outer);
}

// The order of adding decides between passes with the same event: own passes come first, then
// those of features, then attached buffers.
void CameraDrawing::collectPasses() {
  addOwnPasses(passes_, frame_);
  for (const Ref<RenderFeature>& feature : PipelineAsset::runningFeatures()) {
    guarded("passes of a render feature", [&] { feature->addPasses(passes_, frame_); });
  }
  for (const Camera::Attached& one : camera_->attached_) {
    passes_.push_back(New<AttachedPass>(one.buffer, one.event));
  }
  // Buffers meant for one time leave the camera here but are still drawn, as their passes hold
  // references to them.
  std::erase_if(camera_->attached_, [](const auto& one) { return one.once; });
  // The sort must be stable, or passes with the same event could change places.
  std::ranges::stable_sort(passes_, {}, [](const Ref<RenderPass>& pass) { return pass->event; });
}

void CameraDrawing::run(const Ref<RenderPass>& pass) {
  context_->beginPass(name_, pass->name());
  guarded("render pass " + pass->name(), [&] {
    auto buffer = New<CommandBuffer>(pass->name());
    // The pass gets the default target back before configure() may choose another, so that an
    // earlier choice doesn't carry over.
    pass->drawInto({});
    pass->configure(buffer, frame_->target);
    if (!pass->target_.isCamera()) buffer->setTarget(pass->target_);
    // Clearing is recorded after the change of target, since it affects whatever target is set
    // when the step runs.
    if (pass->clear_) buffer->clearTarget(true, true, *pass->clear_);
    context_->execute(buffer);
    pass->execute(context_, frame_);
  });
}

void CameraDrawing::handOutPicture() {
  if (!camera_ || camera_->onPicture.empty()) return;
  context_->beginPass(name_, "picture");
  auto buffer = New<CommandBuffer>("picture");
  // Filling and executing share one guard: if a listener throws, its half-filled buffer isn't
  // executed.
  guarded("a camera's picture", [&] {
    camera_->onPicture(buffer, {});
    context_->execute(buffer);
  });
}

void CameraDrawing::cleanUp() {
  context_->beginPass(name_, "clean up");
  // passes_ isn't emptied here, because finishStack() goes through it again.
  for (const Ref<RenderPass>& pass : passes_) {
    guarded("end of render pass " + pass->name(), [&] {
      auto buffer = New<CommandBuffer>(pass->name());
      pass->frameCleanup(buffer);
      context_->execute(buffer);
    });
  }
}

void CameraDrawing::finishStack() {
  for (const Ref<RenderPass>& pass : passes_) {
    guarded("end of render pass " + pass->name(), [&] { pass->finishStack(); });
  }
  // The renderers go last, so passes that kept the frame can still find them while they finish.
  // There is no frame if the camera was gone before its drawing began.
  if (frame_) frame_->renderers.clear();
}

}  // namespace engine
