#include "client/shell/device/game_battery.h"

#include "client/core/event_manager.h"
#include "client/core/game_define.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "engine/base/log.h"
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

void Ask(const Delegate<void()>& rules) { engine::guarded("power saving", rules); }

}  // namespace

// The rules may have started the watch already.
void GameBattery::Init() {
  LUA_METHOD(Init);
  curLowBatteryReason_ = 0;
  auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  if (!quality) return;
  using Handler = Delegate<void()>;
  enterIdleLowBatteryModeHandler_ = quality.Get<Handler>("EnterIdleLowBatteryMode");
  exitLowBatteryModeHandler_ = quality.Get<Handler>("ExistLowBatteryMode");
  enterUseLowBatteryModeHandler_ = quality.Get<Handler>("EnterUserLowBatteryMode");
}

void GameBattery::Start() {
  LUA_METHOD(Start);
  isStart_ = true;
  idleTimeDeadLine_ = engine::Time::realNow() + idleTime;
}

void GameBattery::Stop() {
  LUA_METHOD(Stop);
  isStart_ = false;
}

void GameBattery::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (isStart_) CheckIdle();
}

void GameBattery::Destroy() {
  LUA_METHOD(Destroy);
  ExitLowBatteryMode();
  isStart_ = false;
  enterIdleLowBatteryModeHandler_ = exitLowBatteryModeHandler_ =
      enterUseLowBatteryModeHandler_ = {};
  ManagerBase::Destroy();
}

void GameBattery::CheckIdle() {
  LUA_METHOD(CheckIdle);
  double now = engine::Time::realNow();
  if (!engine::Input::touches().empty()) idleTimeDeadLine_ = now + idleTime;
  if (now >= idleTimeDeadLine_) {
    EnterLowBatteryMode(LowBatteryReason::LongTimeIdle);
  } else if (IsInLongTimeIdleLowBatteryMode()) {  // the player is back
    if (IsInUserSetLowBatteryMode()) {
      curLowBatteryReason_ = 0;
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
  curLowBatteryReason_ |= static_cast<int>(reason);
  Logger::LogWarning("EnterLowBatteryMode!!!!!!! reason:" + engine::enumName(reason) +
                     ", allReason:" + NamesOf(curLowBatteryReason_));
  if (IsInUserSetLowBatteryMode()) Ask(enterUseLowBatteryModeHandler_);
  if (IsInLongTimeIdleLowBatteryMode()) Ask(enterIdleLowBatteryModeHandler_);
  EventManager::Instance()->PostMessage(EEventType::LowBatteryEvent);
}

void GameBattery::EnterUserSetLowBatteryMode() {
  LUA_METHOD(EnterUserSetLowBatteryMode);
  EnterLowBatteryMode(LowBatteryReason::UserSet);
}

void GameBattery::ExitLowBatteryMode() {
  LUA_METHOD(ExitLowBatteryMode);
  if (!IsInLowBatteryMode()) return;
  curLowBatteryReason_ = 0;
  Logger::LogWarning("ExitLowBatteryMode!!!!!!!");
  ClearBatteryModeSetting();
  EventManager::Instance()->PostMessage(EEventType::NormalBateryEvent);
}

void GameBattery::ClearBatteryModeSetting() {
  LUA_METHOD(ClearBatteryModeSetting);
  Ask(exitLowBatteryModeHandler_);
}

bool GameBattery::IsInLowBatteryMode() const {
  LUA_GET(IsInLowBatteryMode);
  return curLowBatteryReason_ != 0;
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
  return curLowBatteryReason_ & static_cast<int>(reason);
}

}  // namespace client

template class client::ManagerBase<client::GameBattery>;
