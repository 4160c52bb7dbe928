/*
 * Adds up tick time until `Delay` is reached, then reports the end.
 */
#include "client/core/actions/delay_action.h"

namespace client::GameAction {

DelayAction::DelayAction() { LUA_CONSTRUCTOR(DelayAction); }

void DelayAction::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!CanTick()) return;
  // Counts without Advance, whose CheckDelaying would set the clock back to 0 after a wait ahead.
  lastDeltaTime += deltaTime;
  if (Delay <= lastDeltaTime) OnActionDone();
}

Ref<ActionBase> DelayAction::Copy() {
  LUA_METHOD(Copy);
  auto copy = New<DelayAction>();
  copy->Delay = Delay;
  return copy;
}

}  // namespace client::GameAction
