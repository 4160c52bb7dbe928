#include "client/render/features/render_camera_to_texture.h"

#include "client/scene/camera_manager.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

// The texture into which the scene is drawn at present. Only one image at a time can have the
// camera.
Weak<engine::RenderTexture>& Captured() {
  static auto& texture = engine::Loop::untilEnd<Weak<engine::RenderTexture>>();
  return texture;
}

// Lets a camera draw one frame into a texture, too, before the player sees it. The camera has the
// screen's shape in between: so what is in its view, and what lies under a finger, stays the same.
class Capture final : public Object {
 public:
  Capture(const Ref<engine::Camera>& camera, const Ref<engine::RenderTexture>& texture)
      : camera_(camera), texture_(texture) {
    Captured() = texture;
    engine::Rendering::onBeginFrame().add({this, &Capture::Draw});
  }
  ~Capture() override {
    if (Captured() == texture_) Captured() = none;
  }

 private:
  void Draw(const Ref<engine::DrawContext>&) {
    if (!camera_ || !camera_->running()) return;
    engine::Rect viewport = std::exchange(camera_->viewport, {0, 0, 1, 1});
    camera_->target = texture_;
    camera_->drawNow();
    if (!camera_) return;  // something that draws has destroyed it
    camera_->viewport = viewport;
    camera_->target = none;
  }

  const Weak<engine::Camera> camera_;
  const Ref<engine::RenderTexture> texture_;
};

}  // namespace

// Waits for the first picture, so that whoever makes the image can tell its size before.
void RenderCameraToTexture::TakeTexture() {
  LUA_METHOD(TakeTexture);
  if (texture_) return;
  texture_ = engine::RenderTexture::temporary({textureWidth, textureHeight});
  texture_->setName("capture");
  image_ = object()->get<engine::RawImage>();
}

void RenderCameraToTexture::onDestroy() {
  LUA_METHOD(onDestroy);
  engine::release(texture_);
}

void RenderCameraToTexture::RenderFrameToTexture(int tag, const Delegate<void(int)>& callback) {
  LUA_METHOD(RenderFrameToTexture, tag, callback);
  engine::start(*this, RunTask(tag, callback));
}

engine::Routine RenderCameraToTexture::RunTask(int tag, Delegate<void(int)> callback) {
  LUA_ROUTINE(RunTask, tag, callback);
  co_await engine::nextFrame();
  TakeTexture();
  // Several images take turns with the camera.
  while (Captured() && Captured() != texture_) co_await engine::nextFrame();
  if (Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera()) {
    auto capture = New<Capture>(camera, texture_);
    co_await engine::nextFrame();
    if (Ref<engine::RawImage> image = image_) image->setTexture(texture_);
  } else {
    co_await engine::nextFrame();
  }
  callback(tag);
}

REGISTER_TYPE(RenderCameraToTexture);

}  // namespace client
