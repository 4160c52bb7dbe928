/*
 * Moves a position, counted in items, by drag, wheel, scrollbar, timed glide or inertia. Input
 * sets the position or the velocity, and update then advances either a glide in StepAutoScroll or
 * a free run in Coast. New positions pass through UpdatePosition, which tells the value callback;
 * the selection callback hears of the item chosen. Both callbacks may jump or start another glide,
 * so state is cleared before they are called, and later steps check whether the carousel was sent
 * elsewhere.
 */
#include "client/ui/widgets/carousel/scroller.h"

#include <cmath>

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client::Vorn::UI {

using engine::PointerEvent;
using engine::toInt;
using engine::Vec2;

namespace {

bool IsNear(float a, float b) { return std::abs(a - b) < 1e-5f; }

}  // namespace

// A position on a ring of `size` items.
float Scroller::CircularPosition(float position, int size) {
  LUA_STATIC(Scroller, CircularPosition, position, size);
  if (size < 1) return 0;
  float all = static_cast<float>(size);
  // On a ring of 5, -0.5 gives 4 + 0.5 = 4.5 and 5.5 gives 0.5.
  return position < 0 ? all - 1 + std::fmod(position + 1, all) : std::fmod(position, all);
}

float Scroller::RubberDelta(float overStretching, float viewSize) {
  LUA_STATIC(Scroller, RubberDelta, overStretching, viewSize);
  return engine::rubber(overStretching, viewSize);
}

Scroller::Scroller() {
  LUA_CONSTRUCTOR(Scroller);
  join(engine::Pass::Update);
}

void Scroller::HoldByScrollbar() {
  LUA_METHOD(HoldByScrollbar);
  autoScroll_ = {};
  velocity_ = 0;
  // Lets update snap to an item once the bar is let go.
  followsScrollbar_ = true;
}

void Scroller::FollowScrollbar(float value) {
  LUA_METHOD(FollowScrollbar, value);
  HoldByScrollbar();
  // The value is a share of the way to the last item: with 11 items, 0.5 means position 5. The bar
  // itself isn't set, since the value came from it.
  UpdatePosition(value * LastItem(), false);
}

// Comes to rest on an item when the screen shows again, unless a glide goes on.
void Scroller::onEnable() {
  LUA_METHOD(onEnable);
  if (!autoScroll_.Enable) Rest();
}
void Scroller::onDisable() {
  LUA_METHOD(onDisable);
  // A glide isn't ended here. A timed one counts from its start time, so it may arrive in the
  // first update after the screen shows again.
  hold_ = scrolling_ = dragging_ = false;
  velocity_ = 0;
}

// Places and directions of the carousel

bool Scroller::IsSideways() const {
  LUA_METHOD(IsSideways);
  return ScrollDirection == UI::ScrollDirection::Horizontal;
}

float Scroller::ViewportSize() const {
  LUA_GET(ViewportSize);
  return IsSideways() ? viewport->rect().width : viewport->rect().height;
}

float Scroller::LastItem() const {
  LUA_METHOD(LastItem);
  return static_cast<float>(std::max(totalCount_ - 1, 0));
}

float Scroller::ItemsIn(Vec2 way) const {
  LUA_METHOD(ItemsIn, way);
  // Dragging to the left or upwards leads to later items. A way as long as the viewport counts as
  // ScrollSensitivity items.
  return engine::divide(IsSideways() ? -way.x : way.y, ViewportSize()) * ScrollSensitivity;
}

int Scroller::ItemAt(float position) const {
  LUA_METHOD(ItemAt, position);
  return toInt(std::min(std::max(engine::roundEven(position), 0.0f), LastItem()));
}

// Gives what must be added to bring a position back into range: with 5 items, -0.5 gives 0.5 and
// 4.5 gives -0.5. The result is 0 inside the range and for unrestricted movement.
float Scroller::CalculateOffset(float position) const {
  LUA_METHOD(CalculateOffset, position);
  if (MovementType == UI::MovementType::Unrestricted) return 0;
  if (position < 0) return -position;
  return position > LastItem() ? LastItem() - position : 0;
}

float Scroller::CalculateMovementAmount(float source, float destination) const {
  LUA_METHOD(CalculateMovementAmount, source, destination);
  if (MovementType != UI::MovementType::Unrestricted || totalCount_ < 1) {
    // The goal is kept between the first and the last item, so a glide can't aim past the ends.
    return std::min(std::max(destination, 0.0f), LastItem()) - source;
  }
  // From item 4 to item 0 on a ring of 5 the amount is -4. That is more than half the ring, so it
  // becomes one step forwards.
  float amount = CircularPosition(destination, totalCount_) - CircularPosition(source, totalCount_);
  float all = static_cast<float>(totalCount_);
  // On a ring of items the shorter way round is taken.
  return std::abs(amount) > all / 2 ? std::copysign(all - std::abs(amount), -amount) : amount;
}

MovementDirection Scroller::GetMovementDirection(int sourceIndex, int destIndex) const {
  LUA_METHOD(GetMovementDirection, sourceIndex, destIndex);
  float amount =
      CalculateMovementAmount(static_cast<float>(sourceIndex), static_cast<float>(destIndex));
  if (IsSideways()) return amount > 0 ? MovementDirection::Left : MovementDirection::Right;
  return amount > 0 ? MovementDirection::Up : MovementDirection::Down;
}

// Settings of the carousel

void Scroller::SetTotalCount(int totalCount) {
  LUA_METHOD(SetTotalCount, totalCount);
  totalCount_ = totalCount;
  // A position past the new last item stays for now. Unless movement is unrestricted, update finds
  // the offset and lets Coast bring it back.
  ShowOnBar(currentPosition_);
}
void Scroller::OnValueChanged(const Delegate<void(float)>& callback) {
  LUA_METHOD(OnValueChanged, callback);
  onValueChanged_ = callback;
}
void Scroller::OnSelectionChanged(const Delegate<void(int)>& callback) {
  LUA_METHOD(OnSelectionChanged, callback);
  onSelectionChanged_ = callback;
}
bool Scroller::SnapEnabled() const { LUA_GET(SnapEnabled, snap.Enable); }
void Scroller::SnapEnabled(bool value) {
  LUA_SET(SnapEnabled, value);
  snap.Enable = value;
}

// The carousel's position

float Scroller::Position() const { LUA_GET(Position, currentPosition_); }
void Scroller::Position(float value) {
  LUA_SET(Position, value);
  // Everything that moves the carousel stops before the listener is told, so a glide that the
  // listener starts isn't wiped out.
  autoScroll_ = {};
  velocity_ = 0;
  dragging_ = scrolling_ = false;
  UpdatePosition(value, true);
}

// Moves the position and tells its listener. Without a listener the position stays.
void Scroller::UpdatePosition(float position, bool updateScrollbar) {
  LUA_METHOD(UpdatePosition, position, updateScrollbar);
  if (updateScrollbar) ShowOnBar(position);
  if (!onValueChanged_) return;
  // Stored before the call, so the listener reads the new position and a further move from inside
  // it isn't overwritten.
  currentPosition_ = position;
  onValueChanged_(position);
}

// Whether the carousel is still at this position: those who heard of it may have sent it elsewhere.
bool Scroller::IsLeftAt(float position) const {
  LUA_METHOD(IsLeftAt, position);
  // Without a listener the position never changes, so comparing it would wrongly say that the
  // carousel was sent away.
  return !autoScroll_.Enable && (!onValueChanged_ || currentPosition_ == position);
}

void Scroller::ShowOnBar(float position) {
  LUA_METHOD(ShowOnBar, position);
  if (!Scrollbar) return;
  // The lower bound avoids a division by 0 when there is one item or none.
  Scrollbar->set(engine::clamp01(position / std::max(LastItem(), 0.0001f)), false);
}

void Scroller::UpdateSelection(int index) {
  LUA_METHOD(UpdateSelection, index);
  onSelectionChanged_(index);
}

void Scroller::JumpTo(int index) {
  LUA_METHOD(JumpTo, index);
  if (index < 0 || index >= totalCount_) throw std::out_of_range("index");
  auto place = static_cast<float>(index);
  Position(place);
  // If the listener has already moved the carousel on, this item is no longer the selected one.
  if (IsLeftAt(place)) UpdateSelection(index);
}

void Scroller::ScrollTo(float position, float duration, const Delegate<void()>& onComplete) {
  LUA_METHOD(ScrollTo, position, duration, onComplete);
  ScrollTo(position, duration, Ease::OutCubic, onComplete);
}
void Scroller::ScrollTo(float position, float duration, Ease easing,
                        const Delegate<void()>& onComplete) {
  LUA_METHOD_N(2, ScrollTo, position, duration, easing, onComplete);
  ScrollTo(position, duration, Easing::Get(easing), onComplete);
}
void Scroller::ScrollTo(float position, float duration, const EasingFunction& easingFunction,
                        const Delegate<void()>& onComplete) {
  LUA_METHOD_N(3, ScrollTo, position, duration, easingFunction, onComplete);
  // Without a duration the carousel jumps at once. The position is wrapped here for all movement
  // types, not clamped, and no selection is told.
  if (duration <= 0) {
    Position(CircularPosition(position, totalCount_));
    return onComplete();
  }
  // On a ring the end may lie outside the range: from item 4 to item 0 of 5 it is 5, so the glide
  // runs on forwards. Wrapping it below gives item 0 for the selection.
  autoScroll_ = {
      .Enable = true,
      .Duration = duration,
      .EasingFunction = easingFunction ? easingFunction : Easing::Get(Ease::OutCubic),
      .StartTime = engine::Time::unscaledNow(),
      .EndPosition = currentPosition_ + CalculateMovementAmount(currentPosition_, position),
      .OnComplete = onComplete};
  velocity_ = 0;
  scrollStartPosition_ = currentPosition_;
  // The selection is told when the glide starts, not when it arrives. This comes last because the
  // listener may replace the glide.
  UpdateSelection(toInt(CircularPosition(engine::roundEven(autoScroll_.EndPosition), totalCount_)));
}

void Scroller::SnapToItem() {
  LUA_METHOD(SnapToItem);
  ScrollTo(engine::roundEven(currentPosition_), snap.Duration, snap.Easing, none);
}

// Called when nothing moves the position any more: glides to a whole item.
void Scroller::Rest() {
  LUA_METHOD(Rest);
  // A carousel that stands on a whole item starts no glide and so tells no selection again.
  if (snap.Enable && currentPosition_ != engine::roundEven(currentPosition_)) SnapToItem();
}

// Moving the carousel in each frame

void Scroller::update() {
  LUA_METHOD(update);
  // When the rules set another bar, it is heard from the next frame on.
  heardScrollbar_.hear(Scrollbar, this, &Scroller::FollowScrollbar);
  const float seconds = engine::Time::unscaledDelta();
  // The speed further down is divided by this time.
  if (seconds <= 0) return;
  const bool isHeld = heardScrollbar_.held();
  // A held bar wins over a glide or a free run that started elsewhere.
  if (isHeld && (autoScroll_.Enable || velocity_ != 0)) HoldByScrollbar();
  // The exchange comes before the test of snap, so the flag is cleared on release even when
  // snapping is off, and the snap happens once.
  if (!isHeld && std::exchange(followsScrollbar_, false) && snap.Enable) SnapToItem();
  bool moves = dragging_ || scrolling_;
  // A glide goes before coasting, and coasting waits while a drag or the wheel sets the position.
  if (autoScroll_.Enable) {
    StepAutoScroll(seconds);
  } else if (!moves && (velocity_ != 0 || CalculateOffset(currentPosition_) != 0)) {
    Coast(seconds);
  }
  if (!autoScroll_.Enable && scrolling_ && Inertia) {
    float speed = (currentPosition_ - prevPosition_) / seconds;
    // The wheel brings no velocity of its own, so it is drawn from the way made since the last
    // frame. The blend smooths uneven steps: a frame of 0.02 seconds takes over a fifth of the
    // difference.
    velocity_ = engine::lerp(velocity_, speed, seconds * 10);
  }
  prevPosition_ = currentPosition_;
  // One turn of the wheel counts as movement until the end of this update; onScroll sets the flag
  // anew.
  scrolling_ = false;
}

void Scroller::StepAutoScroll(float seconds) {
  LUA_METHOD(StepAutoScroll, seconds);
  float position = currentPosition_;
  bool arrives = false;
  // An elastic glide has no end time. It springs towards the nearer end and keeps its speed in
  // velocity_ between frames.
  if (autoScroll_.Elastic) {
    position = engine::smoothDamp(position, position + CalculateOffset(position), velocity_,
                                  Elasticity, seconds);
    // Both speed and distance must be small, as a fast spring may just be passing the end. The
    // last bit is then closed by taking the whole item.
    arrives = std::abs(velocity_) < 0.01f && std::abs(CalculateOffset(position)) < 0.01f;
    if (arrives) {
      position = static_cast<float>(ItemAt(position));
      velocity_ = 0;
    }
  } else {
    float passed = engine::Time::unscaledNow() - autoScroll_.StartTime;
    float share = engine::clamp01(passed / autoScroll_.Duration);
    // Curves such as InBack leave the range from 0 to 1, so the carousel may swing past its start
    // or goal; a clamped blend would cut that off.
    position = engine::lerpUnclamped(scrollStartPosition_, autoScroll_.EndPosition,
                                     autoScroll_.EasingFunction(share));
    arrives = IsNear(share, 1);
  }
  // The callback is called last, since it may start the next glide.
  Delegate<void()> onComplete;
  // The glide is cleared before the listener hears the position, so that one started there isn't
  // lost.
  if (arrives) onComplete = std::exchange(autoScroll_, {}).OnComplete;
  UpdatePosition(position, true);
  onComplete();
}

void Scroller::Coast(float seconds) {
  LUA_METHOD(Coast, seconds);
  float position = currentPosition_;
  // Beyond an end the spring takes over from the next frame on. The velocity is kept, so a fling
  // flows into the spring.
  if (MovementType == UI::MovementType::Elastic && CalculateOffset(position) != 0) {
    autoScroll_ = {};
    autoScroll_.Enable = autoScroll_.Elastic = true;
    return UpdateSelection(ItemAt(position));
  }
  if (!Inertia) velocity_ = 0;
  position += engine::coast(velocity_, DecelerationRate, seconds);
  const bool isClamped = MovementType == UI::MovementType::Clamped;
  if (isClamped) position += CalculateOffset(position);
  const bool isAtEnd = isClamped && (IsNear(position, 0) || IsNear(position, LastItem()));
  // A clamped carousel stops dead at its ends; otherwise the velocity would keep pushing against
  // them.
  if (isAtEnd) velocity_ = 0;
  UpdatePosition(position, true);
  if (!IsLeftAt(position)) return;
  if (isAtEnd) return UpdateSelection(ItemAt(position));
  // The limit is at least 0.001, so a run ends also without snapping. With snapping a higher
  // threshold can end it earlier, and Rest glides on to an item.
  if (std::abs(velocity_) < std::max(snap.Enable ? snap.VelocityThreshold : 0, 0.001f)) {
    velocity_ = 0;
    Rest();
  }
}

// Fingers and the wheel on the carousel

bool Scroller::scrolls(engine::Axis axis) const {
  LUA_METHOD(scrolls, axis);
  return Draggable && IsSideways() == (axis == engine::Axis::Horizontal);
}

// Catches a glide, also when the finger lands on an item that takes the press for itself.
void Scroller::onLanding(PointerEvent& event) {
  LUA_METHOD(onLanding, event);
  if (!Draggable || event.button != 0 || (velocity_ == 0 && !autoScroll_.Enable)) return;
  catchGlide({velocity_ * ViewportSize(), 0}, event);
  engine::Pointers::joinPress(*this, event);
}

void Scroller::onPointerDown(PointerEvent& event) {
  LUA_METHOD(onPointerDown, event);
  if (!Draggable || event.button != 0) return;
  // Marks a press that isn't a drag yet. onBeginDrag clears it, so onPointerUp snaps after a plain
  // press and leaves drags to onEndDrag.
  hold_ = true;
  velocity_ = 0;
  autoScroll_ = {};
}

void Scroller::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  if (event.button != 0 || dragging_ || !std::exchange(hold_, false)) return;
  if (!snap.Enable) return;  // snaps also when the carousel may not be dragged any more
  UpdateSelection(ItemAt(currentPosition_));
  // A glide that the selection's listener has started goes on instead.
  if (!autoScroll_.Enable) SnapToItem();
}

void Scroller::onScroll(PointerEvent& event) {
  LUA_METHOD(onScroll, event);
  if (!Draggable) return;
  const Vec2 way = engine::wheelSteps(event, IsSideways(), !IsSideways());
  const float steps = way.x + way.y;  // the wheel turns one way only, so one of the two is 0
  scrolling_ |= steps != 0;
  float position = currentPosition_ + engine::divide(steps, ViewportSize()) * ScrollSensitivity;
  // Elastic movement may pass the end here; Coast pulls it back once the wheel rests.
  if (MovementType == UI::MovementType::Clamped) position += CalculateOffset(position);
  autoScroll_ = {};
  UpdatePosition(position, true);
}

void Scroller::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  if (!Draggable || event.button != 0) return;
  hold_ = false;
  beginDragPointerPosition_ = takenAt(viewport, event);
  // onDrag measures from this start instead of adding up small moves, so the stretch past an end
  // isn't applied to an already stretched position.
  scrollStartPosition_ = currentPosition_;
  dragging_ = true;
  autoScroll_ = {};
}

void Scroller::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  if (!Draggable || event.button != 0 || !dragging_) return;
  std::optional<Vec2> pointer = screenToLocal(viewport, event.position, event.camera);
  // Without a point in the viewport the carousel stays where it is, and the drag goes on.
  if (!pointer) return;
  float position = scrollStartPosition_ + ItemsIn(*pointer - beginDragPointerPosition_),
        offset = CalculateOffset(position);
  // This puts the position on the end: -0.5 plus its offset 0.5 is 0. Elastic movement then takes
  // the rubber share off again, so the carousel follows the finger past the end with some
  // resistance.
  position += offset;
  if (MovementType == UI::MovementType::Elastic) position -= RubberDelta(offset, ScrollSensitivity);
  UpdatePosition(position, true);
}

void Scroller::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  if (event.button != 0) return;
  // Ends the drag also when the carousel may not be dragged any more.
  const bool wasDragged = std::exchange(dragging_, false);
  // The fling's speed becomes items per second and replaces what was left from before.
  if (wasDragged && Inertia) velocity_ = ItemsIn(engine::flingIn(viewport, event));
  // With speed left or beyond an end, update carries on through Coast, which tells the selection
  // or rests later.
  if (velocity_ != 0 || CalculateOffset(currentPosition_) != 0) return;
  if (currentPosition_ != engine::roundEven(currentPosition_)) return Rest();
  // No glide tells of an item that is there already.
  if (wasDragged) UpdateSelection(toInt(CircularPosition(currentPosition_, totalCount_)));
}

REGISTER_TYPE(Scroller);

}  // namespace client::Vorn::UI
