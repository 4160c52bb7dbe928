/*
 * Fits the level camera to a battle: the controller takes its limits from the settings, and the
 * invisible ground is resized and moved whenever the view is worked out.
 */
#include "client/world/scene/side/pve_battle_camera_helper.h"

#include "client/scene/camera_manager.h"

namespace client {

using engine::Vec2;

PVEBattleCameraController::PVEBattleCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera, LevelCameraHelper::Setting("GetPvpCameraHeightArea"), {8, 30},
                            8) {
  LUA_CONSTRUCTOR(PVEBattleCameraController, camera);
  Vec2 size = LevelCameraHelper::Setting("LevelMapWorldSize");
  Vec2 bound = LevelCameraHelper::Setting("LevelMapWorldBound");
  // The border is taken off at both ends: a map 100 wide with a border of 5 gives an area from 5
  // to 95, which is 90 wide.
  _viewArea = {bound.x, bound.y, size.x - 2 * bound.x, size.y - 2 * bound.y};
}

PVEBattleCameraHelper::PVEBattleCameraHelper() {
  LUA_CONSTRUCTOR(PVEBattleCameraHelper);
  // Lays the box flat, so that its local x and y span the ground's x and z.
  virtualTerrain_->transform()->setEulerAngles({-90, 0, 0});
}

Ref<SceneCameraController> PVEBattleCameraHelper::MakeController(
    const Ref<engine::Camera>& camera) {
  LUA_METHOD(MakeController, camera);
  return New<PVEBattleCameraController>(camera);
}

void PVEBattleCameraHelper::CalCameraViewArea() {
  LUA_METHOD(CalCameraViewArea);
  constexpr float depth = -1000;
  // Comes first, since the ground takes its size and centre from CurViewPort.
  LevelCameraHelper::CalCameraViewArea();
  Ref<engine::BoxCollider> ground = virtualTerrain_;
  if (!ground) return;
  ground->size = {CurViewPort.Size.x, CurViewPort.Size.y, 0};
  ground->transform()->setPosition({CurViewPort.Center.x, depth, CurViewPort.Center.y});
}

REGISTER_CAMERA_MODE(PVEBATTLE, PVEBattleCameraHelper);

}  // namespace client
