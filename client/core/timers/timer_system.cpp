#include "client/core/timers/timer_system.h"

#include <algorithm>

#include "client/core/singletons.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {

Ref<TimerSystem> TimerSystem::Instance() {
  LUA_STATIC_GET(TimerSystem, Instance);
  if (!instance_) {
    instance_ = New<TimerSystem>();
    Singletons::Remember([] { instance_ = none; });
  }
  return instance_;
}

TimerSystem::TimerSystem() { LUA_CONSTRUCTOR(TimerSystem); }

int TimerSystem::DelaySeconds(float delay, Delegate<void()> callback) {
  LUA_METHOD(DelaySeconds, delay, callback);
  if (callback == none) {
    engine::Log::error("callback is null");
    return -1;
  }
  Ref<TimerData> timer;
  if (_receivedTimer.empty()) {
    timer = New<TimerData>();
  } else {
    timer = std::move(_receivedTimer.front());
    _receivedTimer.pop_front();
  }
  timer->timerId = GetNewTimerId();
  timer->targetTime = delay;
  timer->startTime = engine::Time::realNow();
  timer->finishAction = std::move(callback);
  _waitAddTimer.push_back(timer);
  return timer->timerId;
}

void TimerSystem::DelTimer(int timerId) {
  LUA_METHOD(DelTimer, timerId);
  auto hasId = [&](const Ref<TimerData>& timer) { return timer->timerId == timerId; };
  if (std::any_of(_tickTimer.begin(), _tickTimer.end(), hasId) ||
      std::any_of(_waitAddTimer.begin(), _waitAddTimer.end(), hasId)) {
    _waitDelTimer.insert(timerId);
  }
}

void TimerSystem::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (std::exchange(_isTicking, true)) return;  // a callback called it
  _tickTimer.insert(_tickTimer.end(), _waitAddTimer.rbegin(), _waitAddTimer.rend());
  _waitAddTimer.clear();
  for (size_t i = _tickTimer.size(); i-- > 0;) {
    Ref<TimerData> timer = _tickTimer[i];
    bool over = true;  // also one that fails
    if (!_waitDelTimer.contains(timer->timerId)) {
      engine::guarded("TimerSystem", [&] { over = timer->Tick(deltaTime); });
    }
    if (over) engine::guarded("TimerSystem", [&] { ReceiveTimer(timer); });
  }
  _isTicking = false;
}

int TimerSystem::GetNewTimerId() {
  LUA_METHOD(GetNewTimerId);
  return ++_timerId;
}

void TimerSystem::ReceiveTimer(Ref<TimerData> timer) {
  LUA_METHOD(ReceiveTimer, timer);
  _waitDelTimer.erase(timer->timerId);
  timer->Receive();
  std::erase(_tickTimer, timer);
  _receivedTimer.push_back(std::move(timer));
}

}  // namespace client
