#include "client/core/timers/once_timer.h"

namespace client {

OnceTimer::OnceTimer(float delay) : Timer(delay) { LUA_CONSTRUCTOR(OnceTimer, delay); }

void OnceTimer::Reset() {
  LUA_METHOD(Reset);
  Restart();
}

bool OnceTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  if (!Gather(deltaTime)) return false;
  Kill();
  return true;
}

}  // namespace client
