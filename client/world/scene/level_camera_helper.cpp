#include "client/world/scene/level_camera_helper.h"

#include "client/core/lua_manager.h"
#include "client/world/scene/invisible_ground.h"
#include "client/world/scene/scene_part.h"

namespace client {

using engine::Vec3;

engine::Vec2 LevelCameraHelper::Setting(const std::string& name) {
  LUA_STATIC(LevelCameraHelper, Setting, name);
  return LuaManager::Instance()->CallLuaVector2Func("GlobalConfig." + name);
}

LevelCameraHelper::LevelCameraHelper() : virtualTerrain_(InvisibleGround("VirtualTerrain")) {
  LUA_CONSTRUCTOR(LevelCameraHelper);
}

void LevelCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  camera_ = ScenePart<engine::Camera>("editCityCamera");
  directLight_ = ScenePart<engine::Light>("battleLight");
  cameraController_ = MakeController(camera_);
  PreviewCameraHelper::LoadCamera();
}

void LevelCameraHelper::Exit() {
  LUA_METHOD(Exit);
  CancelPreview();  // the next mode may have the same camera
  PreviewCameraHelper::Exit();
}

// Works the view out by the camera's height over its parent. How far the camera draws doesn't
// depend on that.
void LevelCameraHelper::CalCameraViewArea() {
  LUA_METHOD(CalCameraViewArea);
  if (!camera_ || !cameraData_) return;
  Vec3 place = CameraPositon();
  place.y = camera_->transform()->localPosition().y;
  float farPlane = CurViewPort.FarPlaneDistance;
  CurViewPort = ViewFrom(place);
  CurViewPort.FarPlaneDistance = farPlane;
}

Vec3 LevelCameraHelper::PreviewOrigin() {
  LUA_METHOD(PreviewOrigin);
  return CameraPositon();
}

void LevelCameraHelper::Destory() {
  LUA_METHOD(Destory);
  PreviewCameraHelper::Destory();
  if (virtualTerrain_) engine::destroy(virtualTerrain_->object());
}

}  // namespace client
