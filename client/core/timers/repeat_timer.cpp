/*
 * Measures periods with a second clock that starts after the delay.
 */
#include "client/core/timers/repeat_timer.h"

namespace client {

RepeatTimer::RepeatTimer(float delay, float repeat) : Timer(delay), repeat_(repeat) {
  LUA_CONSTRUCTOR(RepeatTimer, delay, repeat);
}

void RepeatTimer::Reset() {
  LUA_METHOD(Reset);
  Timer::Reset();
  repeatTimer_ = 0;
}

bool RepeatTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  if (!Gather(deltaTime)) return false;
  repeatTimer_ += deltaTime;
  if (repeatTimer_ <= repeat_) return false;
  // The excess is dropped: with a period of 1 and steps of 0.4, every third update answers true.
  repeatTimer_ = 0;
  return true;
}

}  // namespace client
