#include "client/world/environment/big_world_environment_manager.h"

#include "client/core/manager_bodies.h"
#include "client/render/quality/game_quality.h"
#include "client/world/environment/cloud_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/environment/rain_manager.h"
#include "client/world/environment/weather_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"

namespace client {
namespace {

bool HasWeather() { return GameQuality::Instance()->CurQualityLv() > QualityLevel::Normal; }

template <class Manager>
void Clear() {
  if (Ref<Manager> manager = Manager::InstanceIfAlive()) manager->Destroy();
}

}  // namespace

void BigWorldEnvironmentManager::Init() {
  LUA_METHOD(Init);
  CloudManager::Instance()->Init();
  BigworldFogManager::Instance()->Init();
  RainManager::Instance()->Init();
  if (HasWeather()) WeatherManager::Instance()->Init();
}

void BigWorldEnvironmentManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ModuleManager::Tick(deltaTime);
  CloudManager::Instance()->Tick(deltaTime);
  if (HasWeather()) WeatherManager::Instance()->Tick(deltaTime);
  BigworldFogManager::Instance()->Tick(deltaTime);
  EnviromentTimeManager::Instance()->Tick(deltaTime);
}

void BigWorldEnvironmentManager::Destroy() {
  LUA_METHOD(Destroy);
  Clear<RainManager>();
  Clear<CloudManager>();
  Clear<BigworldFogManager>();
  Clear<EnviromentTimeManager>();
  ModuleManager::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::BigWorldEnvironmentManager>;
template class client::ModuleManager<client::BigWorldEnvironmentManager>;
