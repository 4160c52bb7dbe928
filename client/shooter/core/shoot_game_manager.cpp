#include "client/shooter/core/shoot_game_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/scene/camera_manager.h"
#include "engine/base/record.h"

namespace client {

Ref<engine::Camera> ShootGameManager::GetShootMainCamera() {
  LUA_METHOD(GetShootMainCamera);
  if (!shootCamera_) shootCamera_ = CameraManager::Instance()->GetCurCamera();
  return shootCamera_;
}

REGISTER_TYPE(ShootGameManager);

}  // namespace client

template class client::SceneSingleton<client::ShootGameManager>;
