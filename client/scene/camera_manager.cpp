#include "client/scene/camera_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

Ref<engine::Camera> CameraManager::GetCurCamera() const {
  LUA_METHOD(GetCurCamera);
  return _curCamera;
}

void CameraManager::RemoveBaseCamera(const Ref<engine::Camera>& camera) {
  LUA_METHOD(RemoveBaseCamera, camera);
  std::erase(_baseCameras, camera);
}

}  // namespace client

template class client::ManagerBase<client::CameraManager>;
template class client::ModuleManager<client::CameraManager>;
