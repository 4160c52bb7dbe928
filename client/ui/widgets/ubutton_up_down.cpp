/*
 * Tells listeners when a pointer presses, releases, enters or leaves the button. The base class
 * handles each event first, and its pressed state decides whether a press or release is told. Two
 * flags carry state from one event to the next: whether the pointer is inside, which a release
 * hands on, and whether a release has made the next leave silent.
 */
#include "client/ui/widgets/ubutton_up_down.h"

#include "client/core/lua/guarded_listener.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::PointerEvent;

template <class Signature>
void UButtonUpDown::Add(DelegateList<Signature>& event, const Delegate<Signature>& action) {
  ++upDownEventCount;
  event.add(lua::guardedListener(action));
}

template <class Signature>
void UButtonUpDown::Remove(DelegateList<Signature>& event, const Delegate<Signature>& action) {
  // The floor of 0 keeps surplus removals from making the count negative, which would throw off
  // later additions.
  upDownEventCount = std::max(0, upDownEventCount - 1);
  event.remove(action);
}

void UButtonUpDown::AddPressListener(const Delegate<void()>& action) {
  LUA_METHOD(AddPressListener, action);
  Add(onPress, action);
}
void UButtonUpDown::RemovePressListener(const Delegate<void()>& action) {
  LUA_METHOD(RemovePressListener, action);
  Remove(onPress, action);
}
void UButtonUpDown::AddReleaseListener(const Delegate<void(bool over)>& action) {
  LUA_METHOD(AddReleaseListener, action);
  Add(onRelease, action);
}
void UButtonUpDown::RemoveReleaseListener(const Delegate<void(bool over)>& action) {
  LUA_METHOD(RemoveReleaseListener, action);
  Remove(onRelease, action);
}
void UButtonUpDown::AddEnterListener(const Delegate<void()>& action) {
  LUA_METHOD(AddEnterListener, action);
  Add(onEnter, action);
}
void UButtonUpDown::RemoveEnterListener(const Delegate<void()>& action) {
  LUA_METHOD(RemoveEnterListener, action);
  Remove(onEnter, action);
}
void UButtonUpDown::AddLeaveListener(const Delegate<void()>& action) {
  LUA_METHOD(AddLeaveListener, action);
  Add(onLeave, action);
}
void UButtonUpDown::RemoveLeaveListener(const Delegate<void()>& action) {
  LUA_METHOD(RemoveLeaveListener, action);
  Remove(onLeave, action);
}

void UButtonUpDown::RemoveAllListener() {
  LUA_METHOD(RemoveAllListener);
  upDownEventCount = 0;
  onPress.clear();
  onRelease.clear();
  onEnter.clear();
  onLeave.clear();
  UButton::RemoveAllListener();
}

void UButtonUpDown::onPointerDown(PointerEvent& event) {
  LUA_METHOD(onPointerDown, event);
  isSendLeaveMsg_ = false;
  UButton::onPointerDown(event);
  // Asked after the base class has seen the event, so that a press it doesn't take isn't told.
  if (isPressed()) onPress();
}

void UButtonUpDown::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  // Read before the base class handles the lift, which may end the pressed state.
  const bool counts = isPressed();
  UButton::onPointerUp(event);
  if (!counts) return;
  isSendLeaveMsg_ = true;
  // A finger that slides off and then lifts gives onLeave, then onRelease(false). One that lifts
  // inside gives onRelease(true), and the exit after it is silent. A canceled press gives false
  // wherever the finger is.
  onRelease(pointInButton_ && !event.canceled);
}

void UButtonUpDown::onPointerEnter(PointerEvent& event) {
  LUA_METHOD(onPointerEnter, event);
  UButton::onPointerEnter(event);
  pointInButton_ = true;
  isSendLeaveMsg_ = false;
  onEnter();
}

void UButtonUpDown::onPointerExit(PointerEvent& event) {
  LUA_METHOD(onPointerExit, event);
  UButton::onPointerExit(event);
  pointInButton_ = false;
  if (!isSendLeaveMsg_) onLeave();
}

void UButtonUpDown::onDestroy() {
  LUA_METHOD(onDestroy);
  UButton::onDestroy();
  RemoveAllListener();
}

REGISTER_TYPE(UButtonUpDown);

}  // namespace client::Vorn::UI
