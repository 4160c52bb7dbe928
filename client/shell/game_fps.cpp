#include "client/shell/game_fps.h"

#include "client/core/event_manager.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/shell/device/device_verify.h"
#include "client/shell/device/game_battery.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"

namespace client {

GameFPS::GameFPS() {
  LUA_CONSTRUCTOR(GameFPS);
  join(engine::Pass::Update);
}

float GameFPS::FPS() const {
  LUA_GET(FPS);
  return _fps;
}

GameFPS::FPSState GameFPS::CurFPSSate() const {
  LUA_GET(CurFPSSate);
  return _fpsState;
}

void GameFPS::EnterAnalysis() {
  LUA_METHOD(EnterAnalysis);
  Ref<LuaManager> rules = LuaManager::Instance();
  if (_isAnalysis || !rules->LuaEnvExist()) return;
  _isAnalysis = true;
  if (auto quality = rules->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
    auto overload = quality.Get<Delegate<float(DeviceLevelEnum)>>("GetGameFpsOverloadValue");
    if (overload) _curDeviceOverloadFps = overload(DeviceVerify::GetDeviceLevel());
  }
  _analysisDelay = rules->CallLuaIntFunc("GlobalConfig.GetAnalysisAverageFPSDelay");
  _lastAnalysisTime = engine::Time::realNow();
  _lastTotalFps = _lowFpsTimes = 0;
}

void GameFPS::ExistAnalysis() {
  LUA_METHOD(ExistAnalysis);
  _isAnalysis = false;
  _fpsState = FPSState::Normal;
}

void GameFPS::CalCurFpsState(bool flag) {
  LUA_METHOD(CalCurFpsState, flag);
  FPSState state = flag ? FPSState::Overload : FPSState::Normal;
  if (state == _fpsState || (flag && GameBattery::Instance()->IsInLowBatteryMode())) return;
  _fpsState = state;
  EventManager::Instance()->PostMessage(flag ? EEventType::GameOverLoadEvent
                                             : EEventType::GameFpsNormalEvent);
  LuaEventManager::Instance()->SendSpecialEventToLua(flag ? LuaEventKey::GameOverLoadEvent
                                                          : LuaEventKey::GameFpsNormalEvent);
}

void GameFPS::start() {
  LUA_METHOD(start);
  _lastInterval = engine::Time::realNow();
  Instance = Weak<GameFPS>(this);
}

void GameFPS::update() {
  LUA_METHOD(update);
  CalFPS();
}

void GameFPS::CalFPS() {
  LUA_METHOD(CalFPS);
  ++_frames;
  double now = engine::Time::realNow();
  if (double elapsed = now - _lastInterval; elapsed > _updateInterval) {
    _fps = static_cast<float>(_frames / elapsed);
    _frames = 0;
    _lastInterval = now;
  }
  if (!_isAnalysis || GameBattery::Instance()->IsInLongTimeIdleLowBatteryMode()) return;
  ++_lastTotalFps;
  if (now - _lastAnalysisTime < 1) return;
  WatchSecond();
  _lastTotalFps = 0;
  _lastAnalysisTime = now;
}

void GameFPS::WatchSecond() {
  LUA_METHOD(WatchSecond);
  if (_lastTotalFps >= _curDeviceOverloadFps) {
    _lowFpsTimes = 0;
    return;
  }
  std::string state = LuaManager::Instance()->CallLuaStringFunc("FsmSystem.GetCurStateName");
  if (state == "FsmLoading") return;  // slow on any device
  if (++_lowFpsTimes >= _analysisDelay) CalCurFpsState(true);
}

REGISTER_TYPE(GameFPS);

}  // namespace client
