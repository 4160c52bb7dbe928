#include "client/world/scene/endless_camera_helper.h"

#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

// Controller of the endless land's camera

EndlessCameraController::EndlessCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera, LevelCameraHelper::Setting("GetEndlessHeightArea"), {8, 30},
                            1) {
  LUA_CONSTRUCTOR(EndlessCameraController, camera);
  Vec2 size = LevelCameraHelper::Setting("EndlessMapWorldSize") -
              LevelCameraHelper::Setting("EndlessMapWorldBound") * 2;
  Vec2 corner = LevelCameraHelper::Setting("EndlessMapCenter") - size * 0.5f;
  _viewArea = {corner.x, corner.y, size.x, size.y};
}

// Camera mode of the endless land

EndlessCameraHelper::EndlessCameraHelper() {
  LUA_CONSTRUCTOR(EndlessCameraHelper);
  Vec2 size = Setting("EndlessMapWorldSize"), center = Setting("EndlessMapCenter");
  virtualTerrain_->transform()->setPosition({center.x, 0, center.y});
  virtualTerrain_->size = {size.x, 0, size.y};
}

Ref<SceneCameraController> EndlessCameraHelper::MakeController(const Ref<engine::Camera>& camera) {
  LUA_METHOD(MakeController, camera);
  return New<EndlessCameraController>(camera);
}

void EndlessCameraHelper::MoveBigWorldCamera(Vec3 worldPos, bool isInstance,
                                             bool isUseDefaultHeight) {
  LUA_METHOD(MoveBigWorldCamera, worldPos, isInstance, isUseDefaultHeight);
  float height = isUseDefaultHeight ? DefaultCamHeight : worldPos.y;
  if (cameraController_) worldPos.z += cameraController_->CamOffsetZDueY(height);
  LevelCameraHelper::MoveBigWorldCamera(worldPos, isInstance, isUseDefaultHeight);
}

void EndlessCameraHelper::CancelPreview() {
  LUA_METHOD(CancelPreview);
  if (!IsPreviewing()) return;
  LevelCameraHelper::CancelPreview();
  UIHelper::ChangeCameraRenderType(CameraManager::Instance()->GetUICamera(), true);
}

REGISTER_CAMERA_MODE(ENDLESSLAND, EndlessCameraHelper);

}  // namespace client
