#include "client/world/scene/big_world_input_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void BigWorldInputManager::OnApplicationPause(bool isPause) {
  LUA_METHOD(OnApplicationPause, isPause);
}

}  // namespace client

template class client::ManagerBase<client::BigWorldInputManager>;
template class client::ModuleManager<client::BigWorldInputManager>;
