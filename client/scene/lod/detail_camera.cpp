#include "client/scene/lod/detail_camera.h"

#include "client/scene/camera_manager.h"

namespace client {

bool IsSeenFromNear() {
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  CamEnum mode = cameras ? cameras->GetCurCameraEnum() : CamEnum::NONE;
  return mode == CamEnum::EDITORCITYBUILDING || mode == CamEnum::PVEBATTLE ||
         mode == CamEnum::ENDLESSLAND;
}

Ref<engine::Camera> DetailCamera() {
  Ref<CameraManager> cameras = CameraManager::Instance();
  return IsSeenFromNear() ? cameras->GetCurCamera() : cameras->GetBigWorldCamera();
}

}  // namespace client
