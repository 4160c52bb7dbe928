#include "client/core/timers/timer.h"

#include <algorithm>

namespace client {

Timer::Timer(float delay) : _delay(delay) { LUA_CONSTRUCTOR(Timer, delay); }

void Timer::Pause() {
  LUA_METHOD(Pause);
  _isPause = true;
}

void Timer::Resume() {
  LUA_METHOD(Resume);
  _isPause = false;
}

void Timer::Kill() {
  LUA_METHOD(Kill);
  _isOver = true;
}

bool Timer::IsOver() const {
  LUA_GET(IsOver);
  return _isOver;
}

bool Timer::IsPause() const {
  LUA_GET(IsPause);
  return _isPause;
}

float Timer::Remaining() const {
  LUA_METHOD(Remaining);
  return _isOver ? 0 : std::max(0.0f, _delay - _delayTimer);
}

bool Timer::Gather(float deltaTime) {
  LUA_METHOD(Gather, deltaTime);
  if (_isOver || _isPause) return false;
  _delayTimer += deltaTime;
  return _delayTimer > _delay;
}

void Timer::Restart() {
  LUA_METHOD(Restart);
  _delayTimer = 0;
  _isOver = false;
  _isPause = false;
}

}  // namespace client
