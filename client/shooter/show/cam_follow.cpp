/*
 * Moves its object in the late pass to the followed character's position plus `offset`. While
 * enabled it switches off the camera manager's own following, and while disabled switches it on
 * again.
 */
#include "client/shooter/show/cam_follow.h"

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"

namespace client::Vorn::ShootingGame {

CamFollow::CamFollow() {
  LUA_CONSTRUCTOR(CamFollow);
  join(engine::Pass::LateUpdate);
}

void CamFollow::lateUpdate() {
  LUA_METHOD(lateUpdate);
  ShootCameraManager::Instance()->SetFollowEnable(!isEnable);
  if (!isEnable) return;
  // An empty target is filled with the hero; one set from outside stays.
  if (!followCharacter) {
    auto level = ShootGameManager::InstanceIfAlive();
    Ref<ChaState> player = level ? level->MainPlayer() : none;
    if (player) followCharacter = player->transform;
  }
  if (followCharacter) transform()->setPosition(followCharacter->position() + offset);
}

REGISTER_TYPE(CamFollow);

}  // namespace client::Vorn::ShootingGame
