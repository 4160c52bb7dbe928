#include "client/world/environment/enviroment_time_manager.h"

#include "client/core/manager_bodies.h"
#include "client/shell/game_settings.h"

namespace client {

void EnviromentTimeManager::ChangeShowLight() {
  LUA_METHOD(ChangeShowLight);
  GameSettings::RebakeBigWorldLand();
}

}  // namespace client

template class client::ManagerBase<client::EnviromentTimeManager>;
