/*
 * Fires one-shot callbacks in order of their due time. DelaySeconds fills a new or used TimerData
 * and parks it in `waitAddTimer_`; the next Tick sorts it into `tickTimer_`, calls it when due and
 * returns it through ReceiveTimer for reuse. DelTimer only marks an id, so callbacks can add and
 * cancel timers while Tick walks the list.
 */
#include "client/core/timers/timer_system.h"

#include <algorithm>
#include <functional>

#include "client/core/logger.h"
#include "client/core/lua/lua_state.h"
#include "client/core/manager_bodies.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {

TimerSystem::TimerSystem() { LUA_CONSTRUCTOR(TimerSystem); }

int TimerSystem::DelaySeconds(float delay, Delegate<void()> callback) {
  LUA_METHOD(DelaySeconds, delay, callback);
  if (callback == none) {
    std::string rules = LuaState::Traceback();
    rules.empty() ? Logger::LogStackTrace("callback is null")
                  : Logger::LogError("callback is null\n" + rules);
    return -1;
  }
  Ref<TimerData> timer;
  if (receivedTimer_.empty()) {
    timer = New<TimerData>();
  } else {
    timer = std::move(receivedTimer_.front());
    receivedTimer_.pop_front();
  }
  // A reused object gets a fresh id, so an old id can't cancel its new callback.
  timer->timerId = GetNewTimerId();
  timer->targetTime = delay;
  timer->startTime = engine::Time::realNow();
  timer->finishAction = std::move(callback);
  waitAddTimer_.push_back(timer);
  return timer->timerId;
}

void TimerSystem::DelTimer(int timerId) {
  LUA_METHOD(DelTimer, timerId);
  auto hasId = [&](const Ref<TimerData>& timer) { return timer->timerId == timerId; };
  // Marks are cleared when a listed timer is received, so a mark for an unknown id would stay in
  // the set.
  if (std::any_of(tickTimer_.begin(), tickTimer_.end(), hasId) ||
      std::any_of(waitAddTimer_.begin(), waitAddTimer_.end(), hasId)) {
    waitDelTimer_.insert(timerId);
  }
}

void TimerSystem::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (std::exchange(isTicking_, true)) return;  // a callback may have called `Tick` itself
  // The timer that is due next stands last, where it is taken from quickly: many may be due in a
  // long frame.
  for (size_t i = waitAddTimer_.size(); i-- > 0;) {
    const Ref<TimerData>& timer = waitAddTimer_[i];
    // Among timers added since the last tick, those due at the same moment fire in the order they
    // were added: the backward loop inserts the earliest last, nearest the end.
    auto place =
        std::ranges::upper_bound(tickTimer_, timer->Due(), std::greater(), &TimerData::Due);
    tickTimer_.insert(place, timer);
  }
  waitAddTimer_.clear();
  // Counting down keeps the indices still to come valid when ReceiveTimer erases the present
  // timer.
  for (size_t i = tickTimer_.size(); i-- > 0;) {
    Ref<TimerData> timer = tickTimer_[i];
    bool over = true;  // a timer that fails is over, too
    // Asked just before the call, so a callback can still cancel a timer that is due in this same
    // tick.
    if (!waitDelTimer_.contains(timer->timerId)) {
      engine::guarded("TimerSystem", [&] { over = timer->Tick(deltaTime); });
    }
    if (over) engine::guarded("TimerSystem", [&] { ReceiveTimer(timer); });
  }
  isTicking_ = false;
}

int TimerSystem::GetNewTimerId() {
  LUA_METHOD(GetNewTimerId);
  return ++timerId_;
}

void TimerSystem::ReceiveTimer(Ref<TimerData> timer) {
  LUA_METHOD(ReceiveTimer, timer);
  // The mark must go first, since Receive sets the id to -1.
  waitDelTimer_.erase(timer->timerId);
  timer->Receive();
  std::erase(tickTimer_, timer);
  receivedTimer_.push_back(std::move(timer));
}

}  // namespace client

template class client::Singleton<client::TimerSystem>;
