/*
 * Kills itself with its first true answer, so another one needs a Reset.
 */
#include "client/core/timers/once_timer.h"

namespace client {

OnceTimer::OnceTimer(float delay) : Timer(delay) { LUA_CONSTRUCTOR(OnceTimer, delay); }

bool OnceTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  if (!Gather(deltaTime)) return false;
  Kill();
  return true;
}

}  // namespace client
