/*
 * Runs a second clock that counts just the updates after the delay.
 */
#include "client/core/timers/duration_timer.h"

namespace client {

DurationTimer::DurationTimer(float delay, float duration) : Timer(delay), duration_(duration) {
  LUA_CONSTRUCTOR(DurationTimer, delay, duration);
}

void DurationTimer::Reset() {
  LUA_METHOD(Reset);
  Timer::Reset();
  durationTimer_ = 0;
}

bool DurationTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  if (!Gather(deltaTime)) return false;
  // With delay 1, duration 1 and steps of 0.5, the third and fourth updates answer true.
  durationTimer_ += deltaTime;
  if (durationTimer_ <= duration_) return true;
  Kill();
  return false;
}

}  // namespace client
