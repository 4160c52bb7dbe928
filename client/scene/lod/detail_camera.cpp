/*
 * Chooses the camera that decides the level of detail and measures the height of a near one. Both
 * answers rest on IsSeenFromNear, which goes by the camera manager's current mode.
 */
#include "client/scene/lod/detail_camera.h"

#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"

namespace client {

bool IsSeenFromNear() {
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  // Without a camera manager the mode is NONE, which counts as not near.
  CamEnum mode = cameras ? cameras->GetCurCameraEnum() : CamEnum::NONE;
  return mode != CamEnum::NONE && mode != CamEnum::BIGWORLD && mode != CamEnum::Shoot;
}

Ref<engine::Camera> DetailCamera() {
  Ref<CameraManager> cameras = CameraManager::Instance();
  return IsSeenFromNear() ? cameras->GetCurCamera() : cameras->GetBigWorldCamera();
}

std::optional<NearHeight> HeightFromNear() {
  if (!IsSeenFromNear()) return std::nullopt;
  Ref<LodManager> bands = LodManager::InstanceIfAlive();
  if (bands && bands->IsIgnoreUpdateMessage) return std::nullopt;
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<engine::Camera> camera = cameras->GetCurCamera();
  Ref<SceneCameraHelper> world = cameras->GetSceneCameraInfo(CamEnum::BIGWORLD);
  // The share comes from the world camera's controller although the height is the near camera's,
  // so that both kinds of camera are measured on one scale.
  Ref<SceneCameraController> way = world ? world->GameCameraController() : none;
  if (!camera || !way) return std::nullopt;
  float height = camera->transform()->position().y;
  return NearHeight{height, way->GetRatByHeight(height)};
}

}  // namespace client
