/*
 * Lends the mode's camera to a preview and gives it back. Preview saves the camera's origin and
 * layers, moves it and points it at a temporary texture; EndPreview restores layers and target and
 * releases the texture. CancelPreview also moves the camera back, which Destory doesn't ask for.
 * isPreviewing_ ties these together and is checked again after calls that may end the preview.
 */
#include "client/world/scene/preview_camera_helper.h"

#include "client/scene/camera_manager.h"
#include "client/ui/panels/over_mask_ui_camera.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::RenderTexture;
using engine::Vec3;

Ref<RenderTexture> PreviewCameraHelper::Preview(Vec3 worldPos, engine::Vec2i resolution,
                                                int cullingMask) {
  LUA_METHOD(Preview, worldPos, resolution, cullingMask);
  Ref<engine::Camera> camera = camera_;
  if (!camera) return none;
  // Only the first Preview saves the origin. A second one without a cancel between would otherwise
  // take the previewed place for it.
  if (!std::exchange(isPreviewing_, true)) {
    originPos_ = PreviewOrigin();
    originMask_ = camera->layers;
  }
  // Who hears of these moves may end the preview, or leave the world.
  if (cameraController_) cameraController_->StopMoveCamera();
  if (isPreviewing_) MoveBigWorldCamera(worldPos, true, false);
  if (!isPreviewing_) return none;
  camera->layers = cullingMask;
  ClearCamera(camera);
  if (auto mask = camera->object()->get<OverMaskUICamera>()) mask->DisableCamera();
  // A repeated Preview releases the former texture first, so its caller must not go on using it.
  engine::release(picture_);
  camera->target = picture_ = RenderTexture::temporary(resolution);
  return picture_;
}

void PreviewCameraHelper::CancelPreview() {
  LUA_METHOD(CancelPreview);
  // Layers and target are restored before the move, and a second cancel moves nothing.
  if (!EndPreview()) return;
  MoveBigWorldCamera(originPos_, true, false);
}

bool PreviewCameraHelper::IsPreviewing() const {
  LUA_METHOD(IsPreviewing);
  return isPreviewing_;
}

Ref<PreviewCameraHelper> PreviewCameraHelper::Running() {
  LUA_STATIC(PreviewCameraHelper, Running);
  Ref<CameraManager> cameras = CameraManager::Instance();
  auto present =
      refCast<PreviewCameraHelper>(cameras->GetSceneCameraInfo(cameras->GetCurCameraEnum()));
  return present && present->IsPreviewing() ? present : none;
}

void PreviewCameraHelper::Leave() {
  LUA_STATIC(PreviewCameraHelper, Leave);
  if (Running()) BigWorldManager::Instance()->CancelPreviewWorldMap();
}

void PreviewCameraHelper::Destory() {
  LUA_METHOD(Destory);
  SceneCameraHelper::Destory();
  EndPreview();
}

// Ends the preview, and answers whether there was one. The camera draws what it drew before.
bool PreviewCameraHelper::EndPreview() {
  LUA_METHOD(EndPreview);
  engine::release(std::exchange(picture_, none));
  Ref<engine::Camera> camera = camera_;
  // The exchange stands first so that the flag is cleared even when the camera is gone.
  if (!std::exchange(isPreviewing_, false) || !camera) return false;
  camera->target = none;
  camera->layers = originMask_;
  // A hidden camera gets the user interface back when it shows again.
  auto mask = camera->object()->get<OverMaskUICamera>();
  if (mask && mask->running()) mask->InitCamera();
  return true;
}

}  // namespace client
