#include "client/world/scene/endless_camera_helper.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/scene/invisible_ground.h"
#include "client/world/scene/scene_part.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

Vec2 Setting(const std::string& name) {
  return LuaManager::Instance()->CallLuaVector2Func("GlobalConfig." + name);
}

}  // namespace

// The controller

EndlessCameraController::EndlessCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR(EndlessCameraController, camera);
  Vec2 heights = Setting("GetEndlessHeightArea");
  Vec2 size = Setting("EndlessMapWorldSize") - Setting("EndlessMapWorldBound") * 2;
  Vec2 corner = Setting("EndlessMapCenter") - size * 0.5f;
  _viewArea = {corner.x, corner.y, size.x, size.y};
  MinCameraHeight = heights.x;
  MaxCameraHeight = heights.y;
  springLength = 1;
  MinFov = 8;
  MaxFov = 30;
  minScaleSpeed_ = 0.01f;
  maxScaleSpeed_ = 0.4f;
  GameUtility::UpdateScreenCenterToTerrainPos(Cam());
}

void EndlessCameraController::FireCameraEvent() { LUA_METHOD(FireCameraEvent); }

// The mode

EndlessCameraHelper::EndlessCameraHelper() {
  LUA_CONSTRUCTOR(EndlessCameraHelper);
  Vec2 size = Setting("EndlessMapWorldSize"), center = Setting("EndlessMapCenter");
  Ref<engine::BoxCollider> ground = InvisibleGround("VirtualTerrain");
  ground->transform()->setPosition({center.x, 0, center.y});
  ground->size = {size.x, 0, size.y};
  virtualTerrain_ = ground->object();
}

void EndlessCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  camera_ = ScenePart<engine::Camera>("editCityCamera");
  directLight_ = ScenePart<engine::Light>("battleLight");
  cameraController_ = New<EndlessCameraController>(camera_);
  PreviewCameraHelper::LoadCamera();
}

void EndlessCameraHelper::Exit() {
  LUA_METHOD(Exit);
  SetCameraVisible(false);
  isForceCamerViewChangeAfterDive_ = false;
}

void EndlessCameraHelper::CalCameraViewArea() {
  LUA_METHOD(CalCameraViewArea);
  if (!camera_ || !cameraData_) return;
  Vec3 place = CameraPositon();
  place.y = camera_->transform()->localPosition().y;
  float farPlane = CurViewPort.FarPlaneDistance;
  CurViewPort = ViewFrom(place);
  CurViewPort.FarPlaneDistance = farPlane;
}

void EndlessCameraHelper::MoveBigWorldCamera(Vec3 worldPos, bool isInstance,
                                             bool isUseDefaultHeight) {
  LUA_METHOD(MoveBigWorldCamera, worldPos, isInstance, isUseDefaultHeight);
  UpdateCameraParams();
  CameraPositon({worldPos.x, isUseDefaultHeight ? DefaultCamHeight : worldPos.y, worldPos.z});
  UpdateCameraViewArea();
  UpdateCameraParams();
}

Vec3 EndlessCameraHelper::PreviewOrigin() {
  LUA_METHOD(PreviewOrigin);
  return CameraPositon();
}

void EndlessCameraHelper::CancelPreview() {
  LUA_METHOD(CancelPreview);
  if (!IsPreviewing()) return;
  PreviewCameraHelper::CancelPreview();
  UIHelper::ChangeCameraRenderType(CameraManager::Instance()->GetUICamera(), true);
}

void EndlessCameraHelper::Destory() {
  LUA_METHOD(Destory);
  PreviewCameraHelper::Destory();
  engine::destroy(virtualTerrain_.lock());
}

REGISTER_CAMERA_MODE(ENDLESSLAND, EndlessCameraHelper);

}  // namespace client
