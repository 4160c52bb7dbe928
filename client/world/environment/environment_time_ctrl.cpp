/*
 * Loads the light of the day's phases when the component is first enabled and hands it to
 * EnviromentTimeManager. The asset is released with the component.
 */
#include "client/world/environment/environment_time_ctrl.h"

#include "client/world/environment/enviroment_time_manager.h"
#include "engine/base/record.h"

namespace client {

EnvironmentTimeCtrl::EnvironmentTimeCtrl() { LUA_CONSTRUCTOR(EnvironmentTimeCtrl); }

void EnvironmentTimeCtrl::onEnable() {
  LUA_METHOD(onEnable);
  // Set before loading, so a failed load isn't tried again.
  if (std::exchange(hasAsked_, true)) return;
  auto param = asset_.LoadNow<client::ETParam>("Asset/ETParams");
  if (!param) return;
  ETParam = param;
  EnviromentTimeManager::Instance()->Init(param);
}

void EnvironmentTimeCtrl::onDestroy() {
  LUA_METHOD(onDestroy);
  asset_.Release();
}

REGISTER_TYPE(EnvironmentTimeCtrl);

}  // namespace client
