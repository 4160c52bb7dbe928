#include "client/ui/widgets/ubutton_long.h"

#include <algorithm>

#include "client/core/lua/guarded_listener.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"

namespace client::Vorn::UI {

using engine::PointerEvent;

UButtonLong::UButtonLong() {
  LUA_CONSTRUCTOR(UButtonLong);
  join(engine::Pass::Update);
}

void UButtonLong::AddLongPressListener(const Delegate<void(bool held)>& action) {
  LUA_METHOD(AddLongPressListener, action);
  ++longPressListenEventCount;
  onLongPress.add(lua::guardedListener(action));
}

void UButtonLong::RemoveLongPressListener(const Delegate<void(bool held)>& action) {
  LUA_METHOD(RemoveLongPressListener, action);
  longPressListenEventCount = std::max(0, longPressListenEventCount - 1);
  onLongPress.remove(action);
}

void UButtonLong::RemoveAllListener() {
  LUA_METHOD(RemoveAllListener);
  longPressListenEventCount = 0;
  onLongPress.clear();
  UButton::RemoveAllListener();
}

void UButtonLong::SetLoopOptions(bool isLoop, float loopTime) {
  LUA_METHOD(SetLoopOptions, isLoop, loopTime);
  this->isLoop = isLoop;
  this->loopTime = loopTime;
}

void UButtonLong::onPointerDown(PointerEvent& event) {
  LUA_METHOD(onPointerDown, event);
  UButton::onPointerDown(event);
  isSendPressMsg_ = false;  // so that an earlier long press swallows no later click
  if (!isPressed() || longPressListenEventCount == 0) return;
  pressStartTime_ = event.time;
  isPress_ = true;
}

void UButtonLong::update() {
  LUA_METHOD(update);
  HoldUntil(engine::Time::realNow());
}

// Tells that the button is held. Each call counts from when the last one was due, so that a slow
// phone repeats as often. There is one call a frame at most.
void UButtonLong::HoldUntil(double now) {
  LUA_METHOD(HoldUntil, now);
  const double due = isSendPressMsg_ ? lastSendTime_ + loopTime : pressStartTime_ + longPressTime;
  if (!isPress_ || (isSendPressMsg_ && !isLoop) || now <= due) return;
  isSendPressMsg_ = true;
  lastSendTime_ = std::max(due, now - loopTime);
  onLongPress(true);
}

void UButtonLong::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  // The finger may have held the button long enough since the last frame.
  if (!event.canceled) HoldUntil(event.time);
  if (gone()) return;  // a listener has closed the screen
  bool wasLong = std::exchange(isPress_, false) && isSendPressMsg_;
  UButton::onPointerUp(event);
  if (wasLong) onLongPress(false);
}

void UButtonLong::onPointerClick(PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  if (!isSendPressMsg_ || BCallClick) UButton::onPointerClick(event);
}

void UButtonLong::onDestroy() {
  LUA_METHOD(onDestroy);
  UButton::onDestroy();
  RemoveAllListener();
}

REGISTER_TYPE(UButtonLong);

}  // namespace client::Vorn::UI
