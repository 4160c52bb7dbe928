#include "client/core/timers/duration_timer.h"

namespace client {

DurationTimer::DurationTimer(float delay, float duration) : Timer(delay), _duration(duration) {
  LUA_CONSTRUCTOR(DurationTimer, delay, duration);
}

void DurationTimer::Reset() {
  LUA_METHOD(Reset);
  Restart();
  _durationTimer = 0;
}

bool DurationTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  if (!Gather(deltaTime)) return false;
  _durationTimer += deltaTime;
  if (_durationTimer <= _duration) return true;
  Kill();
  return false;
}

}  // namespace client
