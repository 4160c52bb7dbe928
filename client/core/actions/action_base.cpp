/*
 * Keeps the clock and the state flags that timed actions share. Start or DelayStart resets the
 * clock and calls Begin for the first value; after that a subclass's Tick calls Advance, works out
 * its value from Progress and finally calls OnActionDone. One clock, `lastDeltaTime`, serves both
 * the wait ahead and the action itself.
 */
#include "client/core/actions/action_base.h"

#include "engine/math/math.h"

namespace client::GameAction {

void ActionBase::Start() {
  LUA_METHOD(Start);
  static int made = 0;
  // 0 means not numbered yet: the first action started gets 1, and a restart keeps its number.
  if (guid == 0) guid = ++made;
  isDelayStart = false;
  isRevert = false;
  // Reset has to come before Begin, because Begin may already end the action, and a later Reset
  // would clear `isDone` again.
  Reset();
  Begin();
}

void ActionBase::DelayStart(float seconds) {
  LUA_METHOD(DelayStart, seconds);
  totalDelay = seconds;
  isDelayStart = seconds > 0;
  Reset();
  Begin();
}

void ActionBase::Begin() { LUA_METHOD(Begin); }

void ActionBase::Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }

void ActionBase::Pause() {
  LUA_METHOD(Pause);
  isPause = true;
}

void ActionBase::Resume() {
  LUA_METHOD(Resume);
  isPause = false;
}

void ActionBase::Reset() {
  LUA_METHOD(Reset);
  isPause = false;
  isDone = false;
  lastDeltaTime = 0;
}

void ActionBase::Revert() {
  LUA_METHOD(Revert);
  isRevert = true;
}

void ActionBase::Stop() {
  LUA_METHOD(Stop);
  isDone = true;
}

void ActionBase::Destroy() {
  LUA_METHOD(Destroy);
  CallBack = none;
  OnValueChangedHanler = none;  // a Lua function that knows this action would keep it alive
  // Both flags make CanTick refuse further ticks.
  isPause = true;
  isDone = true;
}

bool ActionBase::IsDone() {
  LUA_METHOD(IsDone);
  return isDone;
}

bool ActionBase::CanTick() {
  LUA_METHOD(CanTick);
  return !isDone && !isPause;
}

Ref<ActionBase> ActionBase::Copy() {
  LUA_METHOD(Copy);
  return none;
}

bool ActionBase::CheckDelaying() {
  LUA_METHOD(CheckDelaying);
  if (!isDelayStart) return false;
  if (lastDeltaTime <= totalDelay) return true;
  isDelayStart = false;
  // The action starts at time 0 and the overshoot is dropped. With a wait of 0.5 and ticks of 0.2,
  // the third tick reaches 0.6, ends the wait and lets the action run at 0.
  lastDeltaTime = 0;
  return false;
}

void ActionBase::OnActionDone() {
  LUA_METHOD(OnActionDone);
  // Set before the callback, so that a callback may start this same action again without having it
  // ended afterwards.
  isDone = true;
  CallBack();
}

bool ActionBase::Advance(float deltaTime) {
  LUA_METHOD(Advance, deltaTime);
  if (!CanTick()) return false;
  lastDeltaTime += deltaTime;
  return !CheckDelaying();
}

float ActionBase::Progress() const {
  LUA_METHOD(Progress);
  return engine::divide(lastDeltaTime, Delay, 1);
}

}  // namespace client::GameAction
