/*
 * Works out how scrolling content moves: where a drag took hold, how fast a fling leaves, how far
 * pulled content gives way and where a glide goes next. Points on the screen are first turned into
 * the window's own units. Glide::next keeps no state of its own, so its caller holds on to the
 * speed between frames.
 */
#include "engine/ui/scrolling.h"

#include <cmath>

#include "engine/frame/frame_rate.h"

namespace engine {

Span spanOf(const Transform& place, Axis axis) {
  Rect room = place.rect();
  const Vec2 at = place.anchoredPosition();
  room.x += at.x;
  room.y += at.y;
  return {room, axis};
}

float rubber(float pulled, float size) {
  if (size <= 0 || pulled == 0) return 0;
  // The result nears the size without passing it: with a size of 100, a pull of 100 gives (1 - 1 /
  // 1.55) * 100, about 35.
  float way = (1 - 1 / (std::abs(pulled) * 0.55f / size + 1)) * size;
  return pulled > 0 ? way : -way;
}

Vec2 takenAt(const Ref<Transform>& window, const PointerEvent& event) {
  return screenToLocal(window, event.position - event.movement, event.camera).value_or(Vec2());
}

Vec2 flingIn(const Ref<Transform>& window, const PointerEvent& event, bool sideways, bool upright) {
  if (event.canceled) return {};
  auto now = screenToLocal(window, event.position, event.camera);
  // Both points pass through the window's transform, so the speed comes out in its units. If
  // either has no place there, the speed is 0.
  auto before = screenToLocal(window, event.position - event.speed * tunedFrame, event.camera);
  Vec2 speed = now && before ? (*now - *before) / tunedFrame : Vec2();
  return {sideways ? speed.x : 0, upright ? speed.y : 0};
}

Vec2 wheelSteps(const PointerEvent& event, bool sideways, bool upright) {
  const Vec2 steps{event.scroll.x, -event.scroll.y};
  if (sideways && upright) return steps;
  // The larger part keeps its sign: steps of 1 and -3 move an upright list by -3.
  const float larger = std::abs(steps.x) > std::abs(steps.y) ? steps.x : steps.y;
  return {sideways ? larger : 0, upright ? larger : 0};
}

float Glide::next(float at, float back, float& speed, float seconds) const {
  constexpr float rest = 1, leastStep = 0.03f;  // content that is slower than this stands still
  if (!springs || back == 0) {
    const float way = inertia ? coast(speed, slowing, seconds) : 0;
    if (!inertia || std::abs(speed) < rest) speed = 0;
    return at + way;
  }
  const float next = smoothDamp(at, at + back, speed, elasticity, seconds);
  const bool isSlow = std::abs(speed) < rest || std::abs(next - at) < leastStep;
  // Slow content snaps to its end only from less than 1 unit away. Farther out it keeps springing.
  if (!isSlow || std::abs(back) >= 1) return next;
  speed = 0;
  return at + back;
}

void catchGlide(Vec2 speed, PointerEvent& event) {
  constexpr float seen = 100;  // content that is slower than this seems to stand still
  if (length(speed) > seen) event.eligibleForClick = false;
}

void leaveRoom(const Ref<Transform>& viewport, Vec2 room) {
  viewport->setAnchorMin({0, 0});
  viewport->setAnchorMax({1, 1});
  viewport->setOffsetMin({0, room.y});
  viewport->setOffsetMax({-room.x, 0});
}

void HeardBar::change(const Ref<Scrollbar>& bar, const Callback<void(float)>& listener) {
  const Ref<Scrollbar> before = heard_;
  if (before) before->onChanged.remove(listener);
  if (bar) bar->onChanged.add(listener);
  heard_ = bar;
}

}  // namespace engine
