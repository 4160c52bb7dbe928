/*
 * Moves content behind a window and keeps scrollbars in step with it. Places are worked out from
 * the content's corner in the window, its spare size and `beyond`, the way back from outside its
 * ends. Fingers and the wheel move the content at once, bars do so through `setPosition`, and a
 * finger's end can leave a speed behind. In each frame `lateUpdate` then glides on or springs
 * back, compares the view with the last one told, and updates bars and listeners.
 */
#include "engine/ui/scroll_area.h"

#include <cmath>

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/ui/places.h"

namespace engine {

REGISTER_TYPE(ScrollArea);

namespace {

// The size of the content as its window sees it.
Vec2 sizeOf(const Transform& content) {
  const Vec3 scale = content.localScale();
  return scaled(content.rect().size(), Vec2{scale.x, scale.y});
}

}  // namespace

// Where the content is

Ref<Transform> ScrollArea::window() const { return viewport ? viewport.lock() : transform(); }

Vec2 ScrollArea::spare() const {
  Vec2 left = sizeOf(*content.lock()) - window()->rect().size();
  return {std::max(0.0f, left.x), std::max(0.0f, left.y)};
}

Vec2 ScrollArea::corner() const {
  Rect outer = window()->rect();
  Rect inner = boundsIn(*window(), *content.lock());
  return {inner.x - outer.x, inner.y - outer.y};
}

Vec2 ScrollArea::position() const {
  if (!content) return {};
  // Content of 300 in a window of 100 has 200 to spare; with its corner at -50 the position is
  // 0.25.
  Vec2 room = spare(), at = corner();
  return {divide(-at.x, room.x), divide(-at.y, room.y)};
}

void ScrollArea::setPosition(const Vec2& position) {
  if (!content) return;
  Vec2 room = spare(), at = corner(), back = beyond({});
  // Content that fits into the window has only one place. A position from a division
  // by 0 is ignored.
  auto wayTo = [](float position, float room, float at, float back) {
    if (room <= 0) return back;
    return std::isfinite(position) ? -room * position - at : 0;
  };
  Vec2 way{wayTo(position.x, room.x, at.x, back.x), wayTo(position.y, room.y, at.y, back.y)};
  // An axis that is already in place keeps its speed, so a bar that moves one axis doesn't stop a
  // glide along the other.
  if (std::abs(way.x) > 0.01f) speed_.x = 0;
  if (std::abs(way.y) > 0.01f) speed_.y = 0;
  Ref<Transform> moved = content;
  moved->setAnchoredPosition(moved->anchoredPosition() + way);
}

// Gives the signed way back, 0 within the ends. With 200 to spare, a corner at 30 gives -30 and
// one at -230 gives 30. Content 40 smaller than the window, with its pivot at 0.5, belongs at 20.
Vec2 ScrollArea::beyond(const Vec2& moved) const {
  if (movement == Movement::Unrestricted) return {};
  Vec2 at = corner() + moved, room = spare();
  Vec2 free = window()->rect().size() - sizeOf(*content.lock()), pivot = content->pivot();
  // Content that is smaller than the window keeps its place by its pivot.
  auto back = [](float at, float room, float free, float pivot) {
    if (free > 0) return free * pivot - at;
    return at > 0 ? -at : at < -room ? -room - at : 0;
  };
  Vec2 way{horizontal ? back(at.x, room.x, free.x, pivot.x) : 0,
           vertical ? back(at.y, room.y, free.y, pivot.y) : 0};
  // A rest from rounding would count as being outside, and `lateUpdate` would glide on for it.
  if (std::abs(way.x) < 0.001f) way.x = 0;
  if (std::abs(way.y) < 0.001f) way.y = 0;
  return way;
}

void ScrollArea::setContentPosition(const Vec2& position) {
  Ref<Transform> moved = content;
  Vec2 next = moved->anchoredPosition();
  if (horizontal) next.x = position.x;
  if (vertical) next.y = position.y;
  if (next != moved->anchoredPosition()) moved->setAnchoredPosition(next);
}

// What fingers and the wheel do

void ScrollArea::onLanding(PointerEvent& event) {
  if (event.button == 0) catchGlide(std::exchange(speed_, {}), event);
}

void ScrollArea::onBeginDrag(PointerEvent& event) {
  if (event.button != 0 || !running() || !content) return;
  fingerFrom_ = takenAt(window(), event);
  contentFrom_ = draggedTo_ = content->anchoredPosition();
  dragging_ = true;
}

void ScrollArea::onDrag(PointerEvent& event) {
  if (event.button != 0 || !dragging_ || !running() || !content) return;
  std::optional<Vec2> at = screenToLocal(window(), event.position, event.camera);
  if (!at) return;
  // When somebody else has moved the content since, the finger goes on from there.
  contentFrom_ += content->anchoredPosition() - draggedTo_;
  // Counted from the beginning of the drag, so that the rubber's pull doesn't add up: a finger
  // gone from 50 to 80 asks for 30.
  moveBeyond(contentFrom_ + *at - fingerFrom_);
  draggedTo_ = content->anchoredPosition();
}

void ScrollArea::moveBeyond(Vec2 target) {
  Vec2 back = beyond(target - content->anchoredPosition());
  // This puts the target back at the end; for elastic content, `rubber` then decides how far
  // beyond it may stay.
  target += back;
  if (movement == Movement::Elastic) {
    Rect outer = window()->rect();
    target -= Vec2{rubber(back.x, outer.width), rubber(back.y, outer.height)};
  }
  setContentPosition(target);
}

void ScrollArea::onEndDrag(PointerEvent& event) {
  if (event.button != 0) return;
  // An end without a running drag, as after `onDisable`, starts no fling.
  if (std::exchange(dragging_, false) && inertia) {
    speed_ = flingIn(window(), event, horizontal, vertical);
  }
  // Nobody would see the content spring back.
  const bool isUnseen = !running() || isHidden(*object());
  if (isUnseen && content) setContentPosition(content->anchoredPosition() + beyond({}));
}

void ScrollArea::onScroll(PointerEvent& event) {
  if (!running() || !content) return;
  Vec2 way = wheelSteps(event, horizontal, vertical) * wheelStep;
  if (movement == Movement::Clamped) way += beyond(way);
  setContentPosition(content->anchoredPosition() + way);
}

// What happens in each frame

void ScrollArea::onEnable() {
  barsKnow_ = false;
  listenToBars();
  // A view told before the area was switched off stays, so that a move made meanwhile is reported
  // by the next `lateUpdate`.
  if (content && !told_) told_ = view();
}

void ScrollArea::onDisable() {
  dragging_ = false;
  speed_ = {};
}

// Listens to the present scrollbars. When somebody sets another bar, it is heard from the
// next frame on.
void ScrollArea::listenToBars() {
  // Both calls stand in the array, since `||` alone could skip the second one.
  const bool isOther[] = {
      heardHorizontal_.hear(horizontalBar, this, &ScrollArea::followHorizontalBar),
      heardVertical_.hear(verticalBar, this, &ScrollArea::followVerticalBar)};
  if (isOther[0] || isOther[1]) barsKnow_ = false;
}

void ScrollArea::lateUpdate() {
  if (!content) return;
  listenToBars();
  if (heardHorizontal_.held() || heardVertical_.held()) stopMovement();
  float seconds = Time::unscaledDelta();
  Vec2 back = beyond({});
  const Vec2 seen = window()->rect().size();
  // In a window of 100, a way back of 150 is jumped at once, while one of 80 is left to `glide`.
  if (std::abs(back.x) > seen.x || std::abs(back.y) > seen.y) {  // the content got much shorter
    setContentPosition(content->anchoredPosition() + std::exchange(back, {}));
  }
  if (!dragging_ && seconds > 0 && (back != Vec2{} || speed_ != Vec2{})) glide(seconds);
  const View now = view();
  const bool moved = told_.value_or(now) != now;
  // Stored before listeners run, so that content they move is noticed in the next frame.
  told_ = now;
  if (!std::exchange(barsKnow_, true) || moved) showBars();
  if (moved) onMoved(position());
}

void ScrollArea::showBars() {
  if (!horizontalBar && !verticalBar) return;
  Vec2 outer = window()->rect().size(), inner = sizeOf(*content.lock());
  Vec2 over = beyond({}), at = position();
  showBar(horizontalBar, horizontalBarShows, inner.x, outer.x, over.x, at.x);
  showBar(verticalBar, verticalBarShows, inner.y, outer.y, over.y, at.y);
  // Comes after both bars, because it asks which of them are active now.
  makeRoom();
}

void ScrollArea::showBar(const Ref<Scrollbar>& bar, BarShows shows, float inner, float outer,
                         float beyond, float position) {
  if (!bar) return;
  if (shows != BarShows::Always) bar->object()->setActive(inner > outer + 0.01f);
  // Content of 300 in a window of 100 gives a third; pulled 20 beyond its end it gives 80 / 300,
  // so the bar shrinks.
  bar->setSize(inner > 0 ? clamp01((outer - std::abs(beyond)) / inner) : 1);
  bar->set(position, false);
}

// Ends the viewport where scrollbars begin. Only bars that leave their room to the content when
// they hide have a say here.
void ScrollArea::makeRoom() {
  Ref<Transform> view = viewport;
  if (!view || !(view->parent() == transform())) return;
  auto taken = [](const Ref<Scrollbar>& bar, BarShows shows, float Rect::*side, float spacing) {
    // -1 means that the bar has no say, 0 that it has one but is hidden. A bar 20 wide with a
    // spacing of 3 takes 23.
    if (!bar || shows != BarShows::WhenNeededAndMakesRoom) return -1.0f;
    return bar->object()->active() ? bar->transform()->rect().*side + spacing : 0;
  };
  float below = taken(horizontalBar, horizontalBarShows, &Rect::height, horizontalBarSpacing);
  float beside = taken(verticalBar, verticalBarShows, &Rect::width, verticalBarSpacing);
  if (below < 0 && beside < 0) return;
  leaveRoom(view, {std::max(beside, 0.0f), std::max(below, 0.0f)});
}

void ScrollArea::glide(float seconds) {
  const Glide glide{movement == Movement::Elastic, elasticity, inertia, slowing};
  const Vec2 back = beyond({}), at = content->anchoredPosition();
  Vec2 target{glide.next(at.x, back.x, speed_.x, seconds),
              glide.next(at.y, back.y, speed_.y, seconds)};
  if (movement == Movement::Clamped) {
    // From a corner at -5, a step of 8 ends 3 beyond: `over` is -3, and only this axis loses its
    // speed.
    Vec2 over = beyond(target - at);
    target += over;
    if (over.x != 0) speed_.x = 0;
    if (over.y != 0) speed_.y = 0;
  }
  setContentPosition(target);
}

}  // namespace engine
