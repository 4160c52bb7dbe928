/*
 * Draws a frame: callbacks at its beginning, then the base cameras by depth, each followed by its
 * stack of overlays, then callbacks at its end. All of them share one draw context, which also
 * collects the passes that were drawn. That context stays until something is drawn in a later
 * frame, so passes and record can read it after drawFrame is done.
 */
#include "engine/pipeline/rendering.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/painting/brush.h"
#include "engine/painting/painting.h"
#include "engine/pipeline/camera_drawing.h"
#include "engine/pipeline/frame_draws.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

struct State {
  CallbackList<void(const Ref<DrawContext>&)> beginFrame, endFrame;
  CallbackList<void(const Ref<DrawContext>&, const Ref<Camera>&)> beginCamera;
  Ref<DrawContext> context;
  int frame = 0;  // the frame to which the context belongs
};

State& state() {
  static State& state = Loop::untilEnd<State>();
  return state;
}

const Ref<DrawContext>& context() {
  // The first call in a new frame replaces the context, and with it the passes written down in the
  // old one.
  if (!state().context || state().frame != Time::frame()) state().context = New<DrawContext>();
  state().frame = Time::frame();
  return state().context;
}

void drawWithStack(const Ref<Camera>& base) {
  std::vector<Ref<Camera>> cameras{base};
  if (Ref<CameraSettings> settings = base->object()->get<CameraSettings>()) {
    // An overlay camera draws just as part of a base camera's stack, so its own turn in drawFrame
    // ends here.
    if (settings->kind == CameraSettings::Kind::Overlay) return;
    for (const Weak<Camera>& overlay : settings->stack) cameras.push_back(overlay);
  }
  // The drawings are kept until the whole stack has drawn, because finishStack may run only then.
  std::vector<CameraDrawing> drawings;
  for (const Ref<Camera>& camera : cameras) {
    if (!camera || !camera->running()) continue;
    drawings.emplace_back(context(), camera).draw();
  }
  for (CameraDrawing& drawing : drawings) drawing.finishStack();
}

}  // namespace

CallbackList<void(const Ref<DrawContext>&)>& Rendering::onBeginFrame() {
  return state().beginFrame;
}
CallbackList<void(const Ref<DrawContext>&, const Ref<Camera>&)>& Rendering::onBeginCamera() {
  return state().beginCamera;
}
CallbackList<void(const Ref<DrawContext>&)>& Rendering::onEndFrame() { return state().endFrame; }

std::vector<DrawnPass> Rendering::passes() {
  std::vector<DrawnPass> passes;
  if (state().context) passes = state().context->passes_;
  std::erase_if(passes, [](const DrawnPass& pass) {
    // An entry with a camera but no pass name is the headline of that camera and stays even
    // without steps.
    bool beginsCamera = !pass.camera.empty() && pass.name.empty();
    return pass.steps.empty() && !beginsCamera;
  });
  return passes;
}

std::vector<std::string> Rendering::record() {
  std::vector<std::string> lines;
  for (const DrawnPass& pass : passes()) {
    // A pass "opaque" with 3 draws into a target "screen" becomes "  opaque: 3 draws into screen".
    std::string line = pass.name.empty() ? pass.camera : "  " + pass.name;
    if (pass.draws > 0) line += ": " + std::to_string(pass.draws) + " draws into";
    for (const std::string& target : pass.targets) line += " " + target;
    lines.push_back(line);
    for (const std::string& step : pass.steps) lines.push_back("    " + step);
  }
  return lines;
}

void Rendering::drawFrame() {
  Painting::beginFrame();
  // Gives what the callbacks draw an entry of its own, outside any camera.
  context()->beginPass("", "begin of the frame");
  guarded("begin of drawing", [] { state().beginFrame(context()); });
  std::vector<Ref<Camera>> cameras = Camera::all();
  // The sort is stable, so cameras of equal depth keep the order in which Camera::all gives them.
  std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->depth; });
  for (const Ref<Camera>& camera : cameras) {
    // Checked right before drawing, as code run for an earlier camera may have stopped this one.
    if (camera && camera->running()) drawWithStack(camera);
  }
  context()->beginPass("", "end of the frame");
  guarded("end of drawing", [] { state().endFrame(context()); });
  Painting::endFrame();
  context()->releaseAllTaken();
  // Comes last because the surface passes of every camera in the frame read these draws.
  FrameDraws::forget();
}

void Rendering::drawNow(const Ref<Camera>& camera) {
  // The camera draws alone, without the overlays of its stack and whether or not it runs.
  // finishStack is still due, since passes may rely on it.
  CameraDrawing drawing(context(), camera);
  drawing.draw();
  drawing.finishStack();
}

void Rendering::drawNow(const Ref<CommandBuffer>& buffer) {
  Ref<DrawContext> now = context();
  Meanwhile elsewhere(now->place_, {});
  Brush brush;
  now->beginPass("", buffer->name());
  now->execute(buffer);
}

}  // namespace engine
