/*
 * Fits the level camera to the endless land. The controller works out from the settings which area
 * the camera may move in, while the camera mode lays the ground that rays hit, creates that
 * controller and corrects the target of a move. The settings are read in the constructors, so
 * later changes to them don't reach objects that exist already.
 */
#include "client/world/scene/endless_camera_helper.h"

#include "client/core/slips.h"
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
  const Vec2 heights = LevelCameraHelper::Setting("GetEndlessHeightArea"),
             whole = LevelCameraHelper::Setting("EndlessMapWorldSize");
  // The bound comes off both sides, hence the 2. A size of 100 with a bound of 10 leaves 80, and
  // around a center of 50 the area runs from 10 to 90.
  Vec2 size = whole - LevelCameraHelper::Setting("EndlessMapWorldBound") * 2;
  Vec2 corner = LevelCameraHelper::Setting("EndlessMapCenter") - size * 0.5f;
  _viewArea = {corner.x, corner.y, size.x, size.y};
  // Bad settings are reported but don't stop the construction.
  if (heights.x > heights.y)
    TellSetting("GetEndlessHeightArea must give the least height, then the greatest");
  // A map size of zero passes without a report. So does an area with no extent on one axis, which
  // is then a line.
  if (whole != Vec2() && (size.x < 0 || size.y < 0 || size == Vec2()))
    TellSetting("EndlessMapWorldBound leaves nothing of EndlessMapWorldSize to the camera");
}

// Camera mode of the endless land

EndlessCameraHelper::EndlessCameraHelper() {
  LUA_CONSTRUCTOR(EndlessCameraHelper);
  Vec2 size = Setting("EndlessMapWorldSize"), center = Setting("EndlessMapCenter");
  // The settings are flat, so their y becomes z in the world. The ground lies at height 0 and has
  // no thickness.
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
  // The offset depends on the height, so that is settled first, by the same flag the base gets.
  // Without a controller the position goes on uncorrected.
  if (cameraController_) worldPos.z += cameraController_->CamOffsetZDueY(height);
  LevelCameraHelper::MoveBigWorldCamera(worldPos, isInstance, isUseDefaultHeight);
}

void EndlessCameraHelper::CancelPreview() {
  LUA_METHOD(CancelPreview);
  // Without a preview the UI camera is left as it is.
  if (!IsPreviewing()) return;
  LevelCameraHelper::CancelPreview();
  UIHelper::ChangeCameraRenderType(CameraManager::Instance()->GetUICamera(), true);
}

REGISTER_CAMERA_MODE(ENDLESSLAND, EndlessCameraHelper);

}  // namespace client
