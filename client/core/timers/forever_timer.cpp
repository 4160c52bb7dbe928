/*
 * Passes on Gather's answer and never ends by itself, only through Kill.
 */
#include "client/core/timers/forever_timer.h"

namespace client {

ForeverTimer::ForeverTimer(float delay) : Timer(delay) { LUA_CONSTRUCTOR(ForeverTimer, delay); }

bool ForeverTimer::Update(float deltaTime) {
  LUA_METHOD(Update, deltaTime);
  return Gather(deltaTime);
}

}  // namespace client
