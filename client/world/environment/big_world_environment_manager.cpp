/*
 * Runs the managers of clouds, fog, rain, time and weather as one. Init starts them, Tick and
 * LateUpdate pass on the frame time, and Destroy ends them. The calls go through Turn, which
 * guards each one. Weather also depends on the quality level.
 */
#include "client/world/environment/big_world_environment_manager.h"

#include "client/core/manager_bodies.h"
#include "client/render/quality/game_quality.h"
#include "client/world/environment/cloud_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/environment/rain_manager.h"
#include "client/world/environment/weather_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "engine/base/log.h"

namespace client {
namespace {

// The level must lie above Normal; Normal itself has no weather.
bool HasWeather() { return GameQuality::Instance()->CurQualityLv() > QualityLevel::Normal; }

// Gives one manager its turn. If it fails, the others still get theirs.
template <class Manager, class... Values>
void Turn(void (Manager::*step)(Values...), Values... values) {
  engine::guarded("environment", [&] {
    Ref<Manager> manager = Manager::Instance();
    (*manager.*step)(values...);
  });
}

template <class Manager>
void Clear() {
  // Asks first, so that a manager that isn't alive isn't fetched through Instance() just to be
  // destroyed.
  if (Manager::InstanceIfAlive()) Turn(&Manager::Destroy);
}

}  // namespace

void BigWorldEnvironmentManager::Init() {
  LUA_METHOD(Init);
  Turn(&CloudManager::Init);
  Turn(&BigworldFogManager::Init);
  Turn(&RainManager::Init);
  Turn(&EnviromentTimeManager::Begin);
  if (HasWeather()) Turn(&WeatherManager::Init);
}

void BigWorldEnvironmentManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Turn(&CloudManager::Tick, deltaTime);
  // The quality is read anew in each Tick, so the weather appears or goes when the level changes.
  Turn(&WeatherManager::Show, HasWeather());
  Turn(&BigworldFogManager::Tick, deltaTime);
  Turn(&EnviromentTimeManager::Tick, deltaTime);
}

void BigWorldEnvironmentManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  Turn(&CloudManager::LateUpdate, deltaTime);
  Turn(&WeatherManager::Tick, deltaTime);  // the weather is last: it rains where the camera is
}

void BigWorldEnvironmentManager::Destroy() {
  LUA_METHOD(Destroy);
  // The weather is only hidden, while the four managers below are destroyed.
  Turn(&WeatherManager::Show, false);
  Clear<RainManager>();
  Clear<CloudManager>();
  Clear<BigworldFogManager>();
  Clear<EnviromentTimeManager>();
}

}  // namespace client

template class client::ManagerBase<client::BigWorldEnvironmentManager>;
template class client::ModuleManager<client::BigWorldEnvironmentManager>;
