#include "client/shell/device/game_battery.h"

#include "client/core/event_manager.h"
#include "client/core/lua_manager.h"
#include "client/shell/game_define.h"
#include "engine/frame/input.h"
#include "engine/frame/time.h"

namespace client {
namespace {

constexpr double idleTime = GameDefine::Idle_Low_Battery_Delay;  // seconds

std::string NamesOf(int reasons) {
  using enum LowBatteryReason;
  std::string names;
  for (LowBatteryReason reason : {LongTimeIdle, LowBattery, UserSet}) {
    if (!(reasons & static_cast<int>(reason))) continue;
    names += (names.empty() ? "" : ", ") + engine::enumName(reason);
  }
  return names;
}

}  // namespace

// The rules may have started the watch already.
void GameBattery::Init() {
  LUA_METHOD(Init);
  _curLowBatteryReason = 0;
  auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  if (!quality) return;
  using Handler = Delegate<void()>;
  _enterIdleLowBatteryModeHandler = quality.Get<Handler>("EnterIdleLowBatteryMode");
  _exitLowBatteryModeHandler = quality.Get<Handler>("ExistLowBatteryMode");
  _enterUseLowBatteryModeHandler = quality.Get<Handler>("EnterUserLowBatteryMode");
}

void GameBattery::Start() {
  LUA_METHOD(Start);
  _isStart = true;
  _IdleTimeDeadLine = engine::Time::realNow() + idleTime;
}

void GameBattery::Stop() {
  LUA_METHOD(Stop);
  _isStart = false;
}

void GameBattery::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (_isStart) CheckIdle();
}

void GameBattery::Destroy() {
  LUA_METHOD(Destroy);
  ExitLowBatteryMode();
  _isStart = false;
  _enterIdleLowBatteryModeHandler = _exitLowBatteryModeHandler =
      _enterUseLowBatteryModeHandler = {};
  ManagerBase::Destroy();
}

void GameBattery::CheckIdle() {
  LUA_METHOD(CheckIdle);
  double now = engine::Time::realNow();
  if (!engine::Input::touches().empty()) _IdleTimeDeadLine = now + idleTime;
  if (now >= _IdleTimeDeadLine) {
    EnterLowBatteryMode(LowBatteryReason::LongTimeIdle);
  } else if (IsInLongTimeIdleLowBatteryMode()) {  // the player is back
    if (IsInUserSetLowBatteryMode()) {
      _curLowBatteryReason = 0;
      EnterUserSetLowBatteryMode();
    } else {
      ExitLowBatteryMode();
    }
  }
}

void GameBattery::EnterLowBatteryMode(LowBatteryReason reason) {
  LUA_METHOD(EnterLowBatteryMode, reason);
  if (Has(reason)) return;
  ClearBatteryModeSetting();
  _curLowBatteryReason |= static_cast<int>(reason);
  Logger::LogWarning("EnterLowBatteryMode!!!!!!! reason:" + engine::enumName(reason) +
                     ", allReason:" + NamesOf(_curLowBatteryReason));
  if (IsInUserSetLowBatteryMode()) _enterUseLowBatteryModeHandler();
  if (IsInLongTimeIdleLowBatteryMode()) _enterIdleLowBatteryModeHandler();
  EventManager::Instance()->PostMessage(EEventType::LowBatteryEvent);
}

void GameBattery::EnterUserSetLowBatteryMode() {
  LUA_METHOD(EnterUserSetLowBatteryMode);
  EnterLowBatteryMode(LowBatteryReason::UserSet);
}

void GameBattery::ExitLowBatteryMode() {
  LUA_METHOD(ExitLowBatteryMode);
  if (!IsInLowBatteryMode()) return;
  _curLowBatteryReason = 0;
  Logger::LogWarning("ExitLowBatteryMode!!!!!!!");
  ClearBatteryModeSetting();
  EventManager::Instance()->PostMessage(EEventType::NormalBateryEvent);
}

void GameBattery::ClearBatteryModeSetting() {
  LUA_METHOD(ClearBatteryModeSetting);
  _exitLowBatteryModeHandler();
}

bool GameBattery::IsInLowBatteryMode() const {
  LUA_GET(IsInLowBatteryMode);
  return _curLowBatteryReason != 0;
}

bool GameBattery::IsInUserSetLowBatteryMode() const {
  LUA_METHOD(IsInUserSetLowBatteryMode);
  return Has(LowBatteryReason::UserSet);
}

bool GameBattery::IsInLongTimeIdleLowBatteryMode() const {
  LUA_METHOD(IsInLongTimeIdleLowBatteryMode);
  return Has(LowBatteryReason::LongTimeIdle);
}

bool GameBattery::Has(LowBatteryReason reason) const {
  LUA_METHOD(Has, reason);
  return _curLowBatteryReason & static_cast<int>(reason);
}

}  // namespace client

template class client::ManagerBase<client::GameBattery>;
