/*
 * Counts frames in update and derives the frame rate from them about twice a second. Between
 * EnterAnalysis and ExistAnalysis it also counts the frames of each second, and enough slow
 * seconds in a row are announced as an overload to the rules and to native listeners. Pauses and
 * deliberately low rates restart that count, so that they don't pass for a weak device.
 */
#include "client/shell/game_fps.h"

#include "client/core/event_manager.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/shell/device/device_verify.h"
#include "client/shell/device/game_battery.h"
#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace client {

GameFPS::GameFPS() {
  LUA_CONSTRUCTOR(GameFPS);
  join(engine::Pass::Update);
}

float GameFPS::FPS() const { LUA_GET(FPS, fps_); }
GameFPS::FPSState GameFPS::CurFPSSate() const { LUA_GET(CurFPSSate, fpsState_); }

void GameFPS::EnterAnalysis() {
  LUA_METHOD(EnterAnalysis);
  Ref<LuaManager> rules = LuaManager::Instance();
  // The limits come from the rules, so the watch can't begin without their environment, and a
  // second call while it runs changes nothing.
  if (isAnalysis_ || !rules->LuaEnvExist()) return;
  isAnalysis_ = true;
  if (auto quality = rules->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
    auto overload = quality.Get<Delegate<float(DeviceLevelEnum)>>("GetGameFpsOverloadValue");
    if (overload) curDeviceOverloadFps_ = overload(DeviceVerify::GetDeviceLevel());
  }
  int delay = rules->CallLuaIntFunc("GlobalConfig.GetAnalysisAverageFPSDelay");
  analysisDelay_ = delay > 0 ? delay : 10;  // the rules may name no delay; then it is 10 seconds
  BeginAnalysis();
}

void GameFPS::BeginAnalysis() {
  LUA_METHOD(BeginAnalysis);
  lastAnalysisTime_ = engine::Time::realNow();
  lastTotalFps_ = lowFpsTimes_ = 0;
}

void GameFPS::onPause(bool paused) {
  LUA_METHOD(onPause, paused);
  BeginAnalysis();  // nothing is drawn during a pause
}

void GameFPS::ExistAnalysis() {
  LUA_METHOD(ExistAnalysis);
  // Resets the state without an announcement, unlike CalCurFpsState(false), so a later watch can
  // announce an overload again.
  isAnalysis_ = false;
  fpsState_ = FPSState::Normal;
}

void GameFPS::CalCurFpsState(bool flag) {
  LUA_METHOD(CalCurFpsState, flag);
  FPSState state = flag ? FPSState::Overload : FPSState::Normal;
  // An unchanged state is not announced again, so further slow seconds stay silent. An overload
  // refused in low battery mode leaves the state at Normal.
  if (state == fpsState_ || (flag && GameBattery::Instance()->IsInLowBatteryMode())) return;
  fpsState_ = state;
  TellRules(flag ? LuaEventKey::GameOverLoadEvent : LuaEventKey::GameFpsNormalEvent);
  EventManager::Instance()->PostMessage(flag ? EEventType::GameOverLoadEvent
                                             : EEventType::GameFpsNormalEvent);
}

void GameFPS::start() {
  LUA_METHOD(start);
  lastInterval_ = engine::Time::realNow();
  Instance = Weak<GameFPS>(this);
}

void GameFPS::update() {
  LUA_METHOD(update);
  CalFPS();
}

void GameFPS::CalFPS() {
  LUA_METHOD(CalFPS);
  ++frames_;
  double now = engine::Time::realNow();
  if (double elapsed = now - lastInterval_; elapsed > _updateInterval) {
    // Divides by the time that really passed, not by the interval: 31 frames in 0.52 seconds give
    // about 59.6.
    fps_ = static_cast<float>(frames_ / elapsed);
    frames_ = 0;
    lastInterval_ = now;
  }
  if (!isAnalysis_) return;
  if (IsSlowByIntention()) return BeginAnalysis();
  ++lastTotalFps_;
  if (now - lastAnalysisTime_ < 1) return;
  WatchSecond();
  lastTotalFps_ = 0;
  lastAnalysisTime_ = now;
}

// Whether the game is slow to save power, or because the rules hold it at a lower rate.
bool GameFPS::IsSlowByIntention() const {
  LUA_METHOD(IsSlowByIntention);
  int rate = engine::device().targetFrameRate;
  // A target of 24 with a limit of 30 counts as held, since the limit can't be reached. A target
  // of 0 or less doesn't count as one.
  bool isHeld = rate > 0 && static_cast<float>(rate) < curDeviceOverloadFps_;
  return isHeld || GameBattery::Instance()->IsInLowBatteryMode();
}

void GameFPS::WatchSecond() {
  LUA_METHOD(WatchSecond);
  if (lastTotalFps_ >= curDeviceOverloadFps_) {
    lowFpsTimes_ = 0;
    return;
  }
  std::string state = LuaManager::Instance()->CallLuaStringFunc("FsmSystem.GetCurStateName");
  // Loading neither adds to the row nor breaks it: after four slow seconds and a loading phase,
  // the next slow one is the fifth.
  if (state == "FsmLoading") return;  // loading is slow on any device
  // With a limit of 30 and a delay of 10, the tenth second in a row with 29 frames or fewer
  // announces the overload.
  if (++lowFpsTimes_ >= analysisDelay_) CalCurFpsState(true);
}

REGISTER_TYPE(GameFPS);

}  // namespace client
