/*
 * Switches power saving on after a time without touches, or when told to, and off again. The
 * reasons are bits of one number, and saving lasts as long as any is set. Start sets a deadline,
 * touches move it, and Tick compares it with the real clock. Each change first asks the rules to
 * undo their settings, then to apply those of the reasons that hold, and posts an event.
 */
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

constexpr double idleTime = GameDefine::Idle_Low_Battery_Delay;  // seconds until power is saved

std::string NamesOf(int reasons) {
  using enum LowBatteryReason;
  std::string names;
  for (LowBatteryReason reason : {LongTimeIdle, LowBattery, UserSet}) {
    if (!(reasons & static_cast<int>(reason))) continue;
    // The separator goes before each name but the first, so two reasons read "LongTimeIdle,
    // UserSet".
    names += (names.empty() ? "" : ", ") + engine::enumName(reason);
  }
  return names;
}

}  // namespace

// Takes over from the rules how to save power. They may have started the watch already,
// or power saving itself, before this was known.
void GameBattery::Init() {
  LUA_METHOD(Init);
  // Set to zero, because EnterLowBatteryMode below would otherwise find the reason present and
  // return before it asks the new handlers.
  int begun = std::exchange(curLowBatteryReason_, 0);
  EventManager::Instance()->AddListener(EEventType::OnAppResume, {this, &GameBattery::OnAppResume});
  if (auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
    using Handler = Delegate<void()>;
    enterIdleLowBatteryModeHandler_ = quality.Get<Handler>("EnterIdleLowBatteryMode");
    exitLowBatteryModeHandler_ = quality.Get<Handler>("ExistLowBatteryMode");
    enterUseLowBatteryModeHandler_ = quality.Get<Handler>("EnterUserLowBatteryMode");
  }
  // `begun` may hold several bits at once; they are entered together in one step.
  if (begun) EnterLowBatteryMode(static_cast<LowBatteryReason>(begun));
}

void GameBattery::Start() {
  LUA_METHOD(Start);
  isStart_ = true;
  // Without a fresh deadline an old one could already have passed, and the first tick would begin
  // to save power.
  WaitAnew();
}

void GameBattery::Stop() {
  LUA_METHOD(Stop);
  // Only ends the watch. Power saving that has begun goes on until a touch or an explicit exit.
  isStart_ = false;
}

void GameBattery::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Even after the watch has ended, a touch ends the power saving that it has begun.
  if (isStart_ || IsInLongTimeIdleLowBatteryMode()) CheckIdle();
}

void GameBattery::Destroy() {
  LUA_METHOD(Destroy);
  // Has to come before the handlers are cleared, since leaving the mode asks one of them to
  // restore the settings.
  ExitLowBatteryMode();
  isStart_ = false;
  enterIdleLowBatteryModeHandler_ = exitLowBatteryModeHandler_ =
      enterUseLowBatteryModeHandler_ = {};
}

void GameBattery::WaitAnew() {
  LUA_METHOD(WaitAnew);
  idleTimeDeadLine_ = engine::Time::realNow() + idleTime;
}

// Begins to wait anew, since a player who comes back from another application isn't idle.
void GameBattery::OnAppResume(const Ref<IMessage>& message) {
  LUA_METHOD(OnAppResume, message);
  WaitAnew();
}

void GameBattery::CheckIdle() {
  LUA_METHOD(CheckIdle);
  // Comes before the comparison, so that a touch ends the saving in the same tick.
  if (!engine::Input::touches().empty()) WaitAnew();
  if (engine::Time::realNow() >= idleTimeDeadLine_) {
    EnterLowBatteryMode(LowBatteryReason::LongTimeIdle);
  } else if (IsInLongTimeIdleLowBatteryMode()) {  // the player is back
    int others = curLowBatteryReason_ & ~static_cast<int>(LowBatteryReason::LongTimeIdle);
    if (others == 0) return ExitLowBatteryMode();
    // If the idle player had also set the mode, that bit remains in `others`. Clearing all bits
    // lets EnterLowBatteryMode run in full for it, which removes the idle settings and applies the
    // user's anew.
    curLowBatteryReason_ = 0;
    EnterLowBatteryMode(static_cast<LowBatteryReason>(others));
  }
}

void GameBattery::EnterLowBatteryMode(LowBatteryReason reason) {
  LUA_METHOD(EnterLowBatteryMode, reason);
  if (Has(reason)) return;
  // Settings don't pile up: the earlier ones are undone, and those of all present reasons are
  // applied from the start.
  ClearBatteryModeSetting();
  curLowBatteryReason_ |= static_cast<int>(reason);
  Logger::LogWarning("EnterLowBatteryMode!!!!!!! reason:" + engine::enumName(reason) +
                     ", allReason:" + NamesOf(curLowBatteryReason_));
  if (IsInUserSetLowBatteryMode()) Ask(enterUseLowBatteryModeHandler_);
  // Asked after the user's handler, so where both set the same thing, the idle mode has the last
  // word. LowBattery alone asks neither of them.
  if (IsInLongTimeIdleLowBatteryMode()) Ask(enterIdleLowBatteryModeHandler_);
  EventManager::Instance()->PostMessage(EEventType::LowBatteryEvent);
}

void GameBattery::EnterUserSetLowBatteryMode() {
  LUA_METHOD(EnterUserSetLowBatteryMode);
  EnterLowBatteryMode(LowBatteryReason::UserSet);
}

void GameBattery::ExitLowBatteryMode() {
  LUA_METHOD(ExitLowBatteryMode);
  // While a handler runs, a request to leave is ignored. Otherwise a handler that calls this could
  // clear the reasons in the middle of a change, or call itself through the exit handler.
  if (!IsInLowBatteryMode() || isAsking_) return;
  curLowBatteryReason_ = 0;
  Logger::LogWarning("ExitLowBatteryMode!!!!!!!");
  ClearBatteryModeSetting();
  EventManager::Instance()->PostMessage(EEventType::NormalBateryEvent);
}

void GameBattery::ClearBatteryModeSetting() {
  LUA_METHOD(ClearBatteryModeSetting);
  Ask(exitLowBatteryModeHandler_);
}

void GameBattery::Ask(const Delegate<void()>& rules) {
  LUA_METHOD(Ask, rules);
  // The former value is put back, not false, so that a nested call doesn't lift the guard of the
  // outer one.
  bool before = std::exchange(isAsking_, true);
  engine::guarded("power saving", rules);
  isAsking_ = before;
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
  // For a combined value one common bit is enough.
  return curLowBatteryReason_ & static_cast<int>(reason);
}

}  // namespace client

template class client::ManagerBase<client::GameBattery>;
