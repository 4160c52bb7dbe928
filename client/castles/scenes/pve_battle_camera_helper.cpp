/*
 * Runs the camera of a level's battle within limits that Lua gives, and keeps a flat box collider
 * beneath what it sees. LoadCamera finds the camera and makes its controller; CalCameraViewArea
 * then works out the view and fits the box to it. The box is made with the helper and held weakly,
 * so Destory has to destroy it.
 */
#include "client/castles/scenes/pve_battle_camera_helper.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/scene/invisible_ground.h"
#include "client/world/scene/scene_part.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float depth = -1000;  // of the invisible ground

Vec2 Setting(const std::string& name) {
  return LuaManager::Instance()->CallLuaVector2Func("GlobalConfig." + name);
}

}  // namespace

// The controller

PVEBattleCameraController::PVEBattleCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR(PVEBattleCameraController, camera);
  Vec2 heights = Setting("GetPvpCameraHeightArea");
  Vec2 size = Setting("LevelMapWorldSize"), bound = Setting("LevelMapWorldBound");
  MinCameraHeight = heights.x;
  MaxCameraHeight = heights.y;
  // A margin is cut from both sides: a size of 100 by 80 with a bound of 10 by 5 gives {10, 5, 80,
  // 70}.
  _viewArea = {bound.x, bound.y, size.x - 2 * bound.x, size.y - 2 * bound.y};
  springLength = 8;
  MinFov = 8;
  MaxFov = 30;
  minScaleSpeed_ = 0.01f;
  maxScaleSpeed_ = 0.4f;
  GameUtility::UpdateScreenCenterToTerrainPos(Cam());
}

// The mode

PVEBattleCameraHelper::PVEBattleCameraHelper() {
  LUA_CONSTRUCTOR(PVEBattleCameraHelper);
  Ref<engine::BoxCollider> ground = InvisibleGround("VirtualTerrain");
  // Lays the box flat, so that its local y runs along the world's z. The sizes set in
  // CalCameraViewArea count on this.
  ground->transform()->setEulerAngles({-90, 0, 0});
  virtualTerrainBox_ = ground;
}

void PVEBattleCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  camera_ = ScenePart<engine::Camera>("editCityCamera");
  directLight_ = ScenePart<engine::Light>("battleLight");
  cameraController_ = New<PVEBattleCameraController>(camera_);
  SceneCameraHelper::LoadCamera();
}

void PVEBattleCameraHelper::CalCameraViewArea() {
  LUA_METHOD(CalCameraViewArea);
  if (!camera_ || !cameraData_) return;
  Vec3 place = CameraPositon();
  place.y = camera_->transform()->localPosition().y;
  // ViewFrom gives a whole new view port, so the far plane is saved here and put back.
  float farPlane = CurViewPort.FarPlaneDistance;
  CurViewPort = ViewFrom(place);
  CurViewPort.FarPlaneDistance = farPlane;
  Ref<engine::BoxCollider> ground = virtualTerrainBox_;
  if (!ground) return;
  ground->size = {CurViewPort.Size.x, CurViewPort.Size.y, 0};
  ground->transform()->setPosition({CurViewPort.Center.x, depth, CurViewPort.Center.y});
}

void PVEBattleCameraHelper::Destory() {
  LUA_METHOD(Destory);
  SceneCameraHelper::Destory();
  // The box may have gone already, hence the test.
  if (virtualTerrainBox_) engine::destroy(virtualTerrainBox_->object());
}

REGISTER_CAMERA_MODE(PVEBATTLE, PVEBattleCameraHelper);

}  // namespace client
