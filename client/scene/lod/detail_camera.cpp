#include "client/scene/lod/detail_camera.h"

#include "client/scene/camera_manager.h"

namespace client {

// Battles, the city's editor and the endless land look at the world with cameras of their own.
Ref<engine::Camera> DetailCamera() {
  Ref<CameraManager> cameras = CameraManager::Instance();
  CamEnum mode = cameras->GetCurCameraEnum();
  bool isOwn = mode == CamEnum::EDITORCITYBUILDING || mode == CamEnum::PVEBATTLE ||
               mode == CamEnum::ENDLESSLAND;
  return isOwn ? cameras->GetCurCamera() : cameras->GetBigWorldCamera();
}

}  // namespace client
