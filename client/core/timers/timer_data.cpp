/*
 * Holds one callback and its due time. Tick compares that with the real clock and ignores the
 * frame time; Receive empties the object so that it can serve again.
 */
#include "client/core/timers/timer_data.h"

#include "engine/frame/time.h"

namespace client {

TimerData::TimerData() { LUA_CONSTRUCTOR(TimerData); }

double TimerData::Due() const {
  LUA_METHOD(Due);
  return startTime + targetTime;
}

bool TimerData::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (finishAction == none) return true;
  if (engine::Time::realNow() <= Due()) return false;
  finishAction();
  return true;
}

void TimerData::Receive() {
  LUA_METHOD(Receive);
  timerId = -1;
  targetTime = 0;
  startTime = 0;
  finishAction = none;
}

}  // namespace client
