#include "client/shell/device/game_battery.h"

namespace client {

void GameBattery::Init() { LUA_METHOD(Init); }

void GameBattery::ExitLowBatteryMode() { LUA_METHOD(ExitLowBatteryMode); }

void GameBattery::Destroy() {
  LUA_METHOD(Destroy);
  ExitLowBatteryMode();
  ManagerBase::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::GameBattery>;
