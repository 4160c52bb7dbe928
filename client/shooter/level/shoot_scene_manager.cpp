/*
 * Switches the shooting mode on and off. Entering loads the shooting camera, registers the modules
 * that the mode uses and then starts a level if one is waiting; leaving deletes the camera, quits
 * the level and unregisters the modules.
 */
#include "client/shooter/level/shoot_scene_manager.h"

#include "client/core/actions/action_sequence_manager.h"
#include "client/scene/camera_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/base/log.h"

namespace client::Vorn::ShootingGame {

void ShootSceneManager::OnEnter() {
  LUA_METHOD(OnEnter);
  CameraManager::Instance()->LoadCamera(CamEnum::Shoot);
  RegisterModule(ShootCameraManager::Instance());
  RegisterModule(ShootSkillReleaseManager::Instance());
  RegisterModule(ShootLocalDataManager::Instance());
  // Registration comes before LoadMapInfoFinish, so the level starts with its modules in place.
  RegisterModule(ActionSequenceManager::Instance());
  // A level that the rules have loaded ahead begins now.
  if (auto level = ShootGameManager::InstanceIfAlive())
    engine::guarded("start of level", [&] { level->LoadMapInfoFinish(); });
}

void ShootSceneManager::OnExit() {
  LUA_METHOD(OnExit);
  CameraManager::Instance()->DeleteCamera(CamEnum::Shoot);
  // The level quits while the modules are still registered.
  if (auto level = ShootGameManager::InstanceIfAlive()) level->QuitLevel();
  UnRegisterAllModule();
}

}  // namespace client::Vorn::ShootingGame
