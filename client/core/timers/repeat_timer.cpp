#include "client/core/timers/repeat_timer.h"

namespace client {

RepeatTimer::RepeatTimer(float delay, float repeat) : Timer(delay), _repeat(repeat) {
  LUA_CONSTRUCTOR(RepeatTimer, delay, repeat);
}

void RepeatTimer::Reset() {
  LUA_METHOD(Reset);
  Restart();
  _repeatTimer = 0;
}

bool RepeatTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  if (!Gather(deltaTime)) return false;
  _repeatTimer += deltaTime;
  if (_repeatTimer <= _repeat) return false;
  _repeatTimer = 0;
  return true;
}

}  // namespace client
