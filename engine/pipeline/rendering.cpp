#include "engine/graphics/rendering.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/frame/loop.h"
#include "engine/graphics/camera_settings.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

struct State {
  CallbackList<void()> beginFrame, endFrame;
  CallbackList<void(const Ref<Camera>&)> beginCamera;
  std::vector<std::string> record;
};

State& state() {
  static State& state = Loop::untilEnd<State>();
  return state;
}

bool drawsByItself(const Ref<Camera>& camera) {
  Ref<CameraSettings> settings = camera->object()->get<CameraSettings>();
  return !settings || settings->kind == CameraSettings::Kind::Base;
}

void draw(const Ref<Camera>& camera) {
  guarded("begin of a camera", [&] { state().beginCamera(camera); });
  if (!camera) return;
  state().record.push_back(camera->name());
  for (const std::string& step : camera->carryOutBuffers()) state().record.push_back("  " + step);
}

}  // namespace

CallbackList<void()>& Rendering::onBeginFrame() { return state().beginFrame; }
CallbackList<void(const Ref<Camera>&)>& Rendering::onBeginCamera() { return state().beginCamera; }
CallbackList<void()>& Rendering::onEndFrame() { return state().endFrame; }
const std::vector<std::string>& Rendering::record() { return state().record; }

void Rendering::drawFrame() {
  state().record.clear();
  guarded("begin of drawing", [] { state().beginFrame(); });
  std::vector<Ref<Camera>> cameras = Camera::all();
  std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->depth; });
  for (const Ref<Camera>& camera : cameras) {
    if (camera && drawsByItself(camera)) draw(camera);
  }
  guarded("end of drawing", [] { state().endFrame(); });
}

}  // namespace engine
