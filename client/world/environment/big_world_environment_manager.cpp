#include "client/world/environment/big_world_environment_manager.h"

#include "client/core/manager_bodies.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"

namespace client {

void BigWorldEnvironmentManager::Init() {
  LUA_METHOD(Init);
  BigworldFogManager::Instance()->Init();
}

void BigWorldEnvironmentManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ModuleManager::Tick(deltaTime);
  BigworldFogManager::Instance()->Tick(deltaTime);
  EnviromentTimeManager::Instance()->Tick(deltaTime);
}

void BigWorldEnvironmentManager::Destroy() {
  LUA_METHOD(Destroy);
  if (auto fog = BigworldFogManager::InstanceIfAlive()) fog->Destroy();
  if (auto time = EnviromentTimeManager::InstanceIfAlive()) time->Destroy();
  ModuleManager::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::BigWorldEnvironmentManager>;
template class client::ModuleManager<client::BigWorldEnvironmentManager>;
