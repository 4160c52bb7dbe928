/*
 * Keeps the delay clock and the flags that all kinds of timer share. Their Update asks Gather
 * first, which moves the clock.
 */
#include "client/core/timers/timer.h"

#include <algorithm>

namespace client {

Timer::Timer(float delay) : delay_(delay) { LUA_CONSTRUCTOR(Timer, delay); }

void Timer::Pause() {
  LUA_METHOD(Pause);
  isPause_ = true;
}

void Timer::Resume() {
  LUA_METHOD(Resume);
  isPause_ = false;
}

void Timer::Kill() {
  LUA_METHOD(Kill);
  isOver_ = true;
}

bool Timer::IsOver() const { LUA_GET(IsOver, isOver_); }
bool Timer::IsPause() const { LUA_GET(IsPause, isPause_); }

float Timer::Remaining() const {
  LUA_METHOD(Remaining);
  return isOver_ ? 0 : std::max(0.0f, delay_ - delayTimer_);
}

bool Timer::Gather(float deltaTime) {
  LUA_METHOD(Gather, deltaTime);
  // Time that passes during a pause isn't counted, so Resume continues where the clock stood.
  if (isOver_ || isPause_) return false;
  delayTimer_ += deltaTime;
  // The delay must be exceeded, not just reached.
  return delayTimer_ > delay_;
}

void Timer::Reset() {
  LUA_METHOD(Reset);
  delayTimer_ = 0;
  isOver_ = false;
  isPause_ = false;
}

}  // namespace client
