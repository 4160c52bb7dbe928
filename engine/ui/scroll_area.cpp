#include "engine/ui/scroll_area.h"

#include <cmath>

#include "engine/base/record.h"
#include "engine/frame/time.h"

namespace engine {

REGISTER_TYPE(ScrollArea);

Ref<Transform> ScrollArea::window() const { return viewport ? viewport.lock() : transform(); }

Vec2 ScrollArea::spare() const {
  Rect outer = window()->rect(), inner = content->rect();
  return {std::max(0.0f, inner.width - outer.width), std::max(0.0f, inner.height - outer.height)};
}

Vec2 ScrollArea::corner() const {
  Rect outer = window()->rect();
  Vec3 point = window()->toLocal(content->worldCorners()[0]);
  return {point.x - outer.x, point.y - outer.y};
}

Vec2 ScrollArea::position() const {
  if (!content) return {};
  Vec2 room = spare(), at = corner();
  return {clamp01(divide(-at.x, room.x)), clamp01(divide(-at.y, room.y))};
}

void ScrollArea::setPosition(const Vec2& position) {
  if (!content) return;
  Vec2 room = spare(), at = corner();
  moveBy({-room.x * position.x - at.x, -room.y * position.y - at.y});
}

void ScrollArea::moveBy(Vec2 distance) {
  Vec2 room = spare(), at = corner();
  auto within = [](float from, float by, float room) {
    return std::clamp(from + by, std::min(-room, from), std::max(0.0f, from)) - from;
  };
  distance.x = horizontal ? within(at.x, distance.x, room.x) : 0;
  distance.y = vertical ? within(at.y, distance.y, room.y) : 0;
  if (distance == Vec2()) return;
  content->setAnchoredPosition(content->anchoredPosition() + distance);
  onMoved(position());
}

void ScrollArea::onBeginDrag(PointerEvent&) {
  dragging_ = true;
  speed_ = {};
}

void ScrollArea::onDrag(PointerEvent& event) {
  if (!content) return;
  moveBy(event.movement);
  speed_ = event.movement * divide(1, Time::unscaledDelta());
}

void ScrollArea::lateUpdate() {
  if (dragging_ || !inertia || !content || speed_ == Vec2()) return;
  float seconds = Time::unscaledDelta();
  speed_ = speed_ * std::pow(slowing, seconds);
  if (length(speed_) < 1) speed_ = {};
  moveBy(speed_ * seconds);
}

}  // namespace engine
