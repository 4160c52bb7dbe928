#include "client/world/scene/big_world_input_manager.h"

#include <algorithm>

#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"

namespace client {
namespace {

template <class Handlers>
void Place(Handlers& handlers, const Ref<IEventCastHandler>& module, int index) {
  bool known = std::find(handlers.begin(), handlers.end(), module) != handlers.end();
  if (index >= 0 && !known) handlers.at(index) = module;
}

}  // namespace

void BigWorldInputManager::End() {
  LUA_METHOD(End);
  ModuleManager::End();
  cityHandlers_ = {};
  worldHandlers_ = {};
}

void BigWorldInputManager::RegisterEventModule(const Ref<IEventCastHandler>& module, int cityIndex,
                                               int worldIndex) {
  LUA_METHOD(RegisterEventModule, module, cityIndex, worldIndex);
  Place(cityHandlers_, module, cityIndex);
  Place(worldHandlers_, module, worldIndex);
}

void BigWorldInputManager::MoveCamraToDir(float deltaTime) {
  LUA_METHOD(MoveCamraToDir, deltaTime);
  if (auto camera = CameraManager::Instance()->GetCurCameraController()) {
    camera->MoveCamraToDir(deltaTime);
  }
  GameSettings::OnWorldCameraMove();
}

void BigWorldInputManager::OnApplicationPause(bool isPause) {
  LUA_METHOD(OnApplicationPause, isPause);
}

}  // namespace client

template class client::ManagerBase<client::BigWorldInputManager>;
template class client::ModuleManager<client::BigWorldInputManager>;
