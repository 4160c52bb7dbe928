/*
 * Runs the camera of the shooting game by taking over one that already stands in the open scene.
 * LoadCamera has to find it before the base class goes on loading, and from then on Tick passes
 * control to the ShootCameraManager, which follows the hero. The controller's overrides are empty
 * of movement, so input doesn't compete with that.
 */
#include "client/shooter/show/shoot_world_camera_helper.h"

#include "client/scene/camera_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/scene/scene_part.h"
#include "engine/frame/loop.h"

namespace client::Vorn::ShootingGame {

ShootWorldCameraController::ShootWorldCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR(ShootWorldCameraController, camera);
}
bool ShootWorldCameraController::MoveCamera(float deltaTime) {
  LUA_METHOD(MoveCamera, deltaTime);
  // Reports true without moving anything.
  return true;
}
void ShootWorldCameraController::UpdateCameraParams() { LUA_METHOD(UpdateCameraParams); }

ShootWorldCameraHelper::ShootWorldCameraHelper() { LUA_CONSTRUCTOR(ShootWorldCameraHelper); }

void ShootWorldCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  // Static, so all helpers share it; being weak, it doesn't keep the camera's object alive.
  static auto& own = engine::Loop::untilEnd<Weak<engine::SceneObject>>();
  Ref<engine::SceneObject> camera = SideSceneCamera(own);
  camera_ = camera ? camera->get<engine::Camera>() : none;
  if (!camera_) throw engine::Error("The open scenes have no \"CameraParent/Main Camera\"");
  camera_->clear = engine::Camera::Clear::Color;
  ClearCamera(camera_);
  SceneCameraHelper::LoadCamera();
}

void ShootWorldCameraHelper::Enter() {
  LUA_METHOD(Enter);
  if (directLight_) directLight_->object()->setActive(true);
  EnviromentTimeManager::Instance()->ChangeShowLight();
}
void ShootWorldCameraHelper::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Asks only for a living manager, so a tick without one is skipped.
  if (auto camera = ShootCameraManager::InstanceIfAlive()) camera->FollowHero();
}
void ShootWorldCameraHelper::CalCameraViewArea() { LUA_METHOD(CalCameraViewArea); }

REGISTER_CAMERA_MODE(Shoot, ShootWorldCameraHelper);

}  // namespace client::Vorn::ShootingGame
