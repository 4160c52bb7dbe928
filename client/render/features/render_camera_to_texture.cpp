#include "client/render/features/render_camera_to_texture.h"

#include "client/scene/camera_manager.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

// What the scene is drawn into at present: one texture at a time.
Weak<engine::RenderTexture>& Captured() {
  static auto& texture = engine::Loop::untilEnd<Weak<engine::RenderTexture>>();
  return texture;
}

// A camera that draws into the texture instead of on the screen, until the end of the block. A capture
// that is cut short ends it too.
class Capture {
 public:
  Capture(Ref<engine::Camera> camera, Ref<engine::RenderTexture> texture)
      : camera_(std::move(camera)), texture_(std::move(texture)) {
    camera_->target = texture_;
    Captured() = texture_;
  }
  Capture(const Capture&) = delete;
  ~Capture() {
    if (camera_ && camera_->target == texture_) camera_->target = none;
    if (Captured() == texture_) Captured() = none;
  }

 private:
  Ref<engine::Camera> camera_;
  Ref<engine::RenderTexture> texture_;
};

}  // namespace

void RenderCameraToTexture::wake() {
  LUA_METHOD(wake);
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
  // Each image has its turn.
  while (Captured() && Captured() != texture_) co_await engine::nextFrame();
  if (Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera()) {
    Capture capture(camera, texture_);
    co_await engine::nextFrame();
    if (Ref<engine::RawImage> image = image_) image->setTexture(texture_);
  } else {
    co_await engine::nextFrame();
  }
  callback(tag);
}

REGISTER_TYPE(RenderCameraToTexture);

}  // namespace client
