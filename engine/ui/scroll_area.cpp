#include "engine/ui/scroll_area.h"

#include <cmath>

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/ui/places.h"

namespace engine {

REGISTER_TYPE(ScrollArea);

namespace {

bool isZero(const Vec2& v) { return v.x == 0 && v.y == 0; }

// As its window sees it.
Vec2 sizeOf(const Transform& content) {
  const Vec3 scale = content.localScale();
  return scaled(content.rect().size(), Vec2{scale.x, scale.y});
}

}  // namespace

float rubber(float pulled, float size) {
  if (size <= 0 || pulled == 0) return 0;
  float way = (1 - 1 / (std::abs(pulled) * 0.55f / size + 1)) * size;
  return pulled > 0 ? way : -way;
}

Vec2 flingIn(const Ref<Transform>& window, const PointerEvent& event, bool sideways, bool upright) {
  if (event.canceled) return {};
  auto now = screenToLocal(window, event.position, event.camera);
  auto before = screenToLocal(window, event.position - event.speed * tunedFrame, event.camera);
  Vec2 speed = now && before ? (*now - *before) / tunedFrame : Vec2();
  return {sideways ? speed.x : 0, upright ? speed.y : 0};
}

// Places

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
  Vec2 room = spare(), at = corner();
  return {divide(-at.x, room.x), divide(-at.y, room.y)};
}

void ScrollArea::setPosition(const Vec2& position) {
  if (!content) return;
  Vec2 room = spare(), at = corner(), back = beyond({});
  // Content that fits has one place. What a division by 0 gave is none.
  auto wayTo = [](float position, float room, float at, float back) {
    if (room <= 0) return back;
    return std::isfinite(position) ? -room * position - at : 0;
  };
  Vec2 way{wayTo(position.x, room.x, at.x, back.x), wayTo(position.y, room.y, at.y, back.y)};
  if (std::abs(way.x) > 0.01f) speed_.x = 0;
  if (std::abs(way.y) > 0.01f) speed_.y = 0;
  Ref<Transform> moved = content;
  moved->setAnchoredPosition(moved->anchoredPosition() + way);
}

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
  if (std::abs(way.x) < 0.001f) way.x = 0;
  if (std::abs(way.y) < 0.001f) way.y = 0;
  return way;
}

void ScrollArea::setContentPosition(const Vec2& position) {
  Ref<Transform> moved = content;
  Vec2 next = moved->anchoredPosition();
  if (horizontal) next.x = position.x;
  if (vertical) next.y = position.y;
  if (!isZero(next - moved->anchoredPosition())) moved->setAnchoredPosition(next);
}

// Fingers

void ScrollArea::onInitializePotentialDrag(PointerEvent& event) {
  if (event.button == 0) speed_ = {};
}

void ScrollArea::onBeginDrag(PointerEvent& event) {
  if (event.button != 0 || !running() || !content) return;
  // The way that began the drag counts.
  std::optional<Vec2> at = screenToLocal(window(), event.position - event.movement, event.camera);
  fingerFrom_ = at.value_or(Vec2());
  contentFrom_ = draggedTo_ = content->anchoredPosition();
  dragging_ = true;
}

void ScrollArea::onDrag(PointerEvent& event) {
  if (event.button != 0 || !dragging_ || !running() || !content) return;
  std::optional<Vec2> at = screenToLocal(window(), event.position, event.camera);
  if (!at) return;
  // Whoever else has moved the content since: the finger takes it on from there.
  contentFrom_ += content->anchoredPosition() - draggedTo_;
  moveBeyond(contentFrom_ + *at - fingerFrom_);
  draggedTo_ = content->anchoredPosition();
}

void ScrollArea::moveBeyond(Vec2 target) {
  Vec2 back = beyond(target - content->anchoredPosition());
  target += back;
  if (movement == Movement::Elastic) {
    Rect outer = window()->rect();
    target -= Vec2{rubber(back.x, outer.width), rubber(back.y, outer.height)};
  }
  setContentPosition(target);
}

void ScrollArea::onEndDrag(PointerEvent& event) {
  if (event.button != 0) return;
  if (std::exchange(dragging_, false) && inertia) {
    speed_ = flingIn(window(), event, horizontal, vertical);
  }
}

void ScrollArea::onScroll(PointerEvent& event) {
  if (!running() || !content) return;
  Vec2 steps{event.scroll.x, -event.scroll.y};
  // A list of one axis takes the larger part for it.
  float larger = std::abs(steps.x) > std::abs(steps.y) ? steps.x : steps.y;
  if (vertical && !horizontal) steps = {0, larger};
  if (horizontal && !vertical) steps = {larger, 0};
  Vec2 way = steps * wheelStep;
  if (movement == Movement::Clamped) way += beyond(way);
  setContentPosition(content->anchoredPosition() + way);
}

// Frames

void ScrollArea::onEnable() {
  barsKnow_ = false;
  listenToBars();
  if (content && !told_) told_ = view();
}

void ScrollArea::onDisable() {
  dragging_ = false;
  speed_ = {};
}

// Whoever sets another bar has it heard from the next frame on.
void ScrollArea::listenToBars() {
  auto change = [this](Weak<Scrollbar>& heard, const Weak<Scrollbar>& bar,
                       void (ScrollArea::*follow)(float)) {
    if (heard.identity() == bar.identity()) return;
    Callback<void(float)> listener(this, follow);
    if (Ref<Scrollbar> old = heard) old->onChanged.remove(listener);
    if (Ref<Scrollbar> next = bar) next->onChanged.add(listener);
    heard = bar;
    barsKnow_ = false;
  };
  change(heardHorizontal_, horizontalBar, &ScrollArea::followHorizontalBar);
  change(heardVertical_, verticalBar, &ScrollArea::followVerticalBar);
}

void ScrollArea::lateUpdate() {
  if (!content) return;
  listenToBars();
  for (const Weak<Scrollbar>& bar : {horizontalBar, verticalBar}) {
    if (bar && bar->held()) stopMovement();
  }
  float seconds = Time::unscaledDelta();
  Vec2 back = beyond({});
  if (!dragging_ && seconds > 0 && !(isZero(back) && isZero(speed_))) glide(seconds);
  const View now = view();
  const bool moved = told_.value_or(now) != now;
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
  makeRoom();
}

void ScrollArea::showBar(const Ref<Scrollbar>& bar, BarShows shows, float inner, float outer,
                         float beyond, float position) {
  if (!bar) return;
  if (shows != BarShows::Always) bar->object()->setActive(inner > outer + 0.01f);
  bar->setSize(inner > 0 ? clamp01((outer - std::abs(beyond)) / inner) : 1);
  bar->set(position, false);
}

// The viewport ends where the bars begin that take room only when they show.
void ScrollArea::makeRoom() {
  Ref<Transform> view = viewport;
  if (!view || !(view->parent() == transform())) return;
  auto taken = [](const Ref<Scrollbar>& bar, BarShows shows, float Rect::*side, float spacing) {
    if (!bar || shows != BarShows::WhenNeededAndMakesRoom) return -1.0f;
    return bar->object()->active() ? bar->transform()->rect().*side + spacing : 0;
  };
  float below = taken(horizontalBar, horizontalBarShows, &Rect::height, horizontalBarSpacing);
  float beside = taken(verticalBar, verticalBarShows, &Rect::width, verticalBarSpacing);
  if (below < 0 && beside < 0) return;
  view->setAnchorMin({0, 0});
  view->setAnchorMax({1, 1});
  view->setOffsetMin({0, std::max(below, 0.0f)});
  view->setOffsetMax({-std::max(beside, 0.0f), 0});
}

void ScrollArea::glide(float seconds) {
  Vec2 back = beyond({});
  Vec2 at = content->anchoredPosition(), target = at;
  for (float Vec2::*axis : {&Vec2::x, &Vec2::y}) {
    float& speed = speed_.*axis;
    if (movement == Movement::Elastic && back.*axis != 0) {
      target.*axis = smoothDamp(at.*axis, at.*axis + back.*axis, speed, elasticity, seconds);
      if (std::abs(speed) < 1) speed = 0;
      if (std::abs(at.*axis + back.*axis - target.*axis) < 0.01f)
        target.*axis = at.*axis + back.*axis;
    } else if (inertia) {
      target.*axis += coast(speed, slowing, seconds);
      if (std::abs(speed) < 1) speed = 0;
    } else {
      speed = 0;
    }
  }
  if (movement == Movement::Clamped) {
    Vec2 over = beyond(target - at);
    target += over;
    if (over.x != 0) speed_.x = 0;
    if (over.y != 0) speed_.y = 0;
  }
  setContentPosition(target);
}

}  // namespace engine
