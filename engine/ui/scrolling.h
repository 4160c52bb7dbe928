#pragma once
#include "engine/ui/layout.h"
#include "engine/ui/slider.h"

// What scrolling lists, pages and areas have in common.
namespace engine {

// A vector's part on an axis, to be used as `position.*on(axis)`.
constexpr float Vec2::*on(Axis axis) { return axis == Axis::Horizontal ? &Vec2::x : &Vec2::y; }

// What a rectangle takes up on an axis, in the direction in which one reads: from left to right, or
// from above down.
struct Span {
  Span() = default;
  Span(float from, float to) : from(from), to(to) {}
  Span(const Rect& box, Axis axis)
      : from(axis == Axis::Horizontal ? box.x : -box.top()),
        to(axis == Axis::Horizontal ? box.right() : -box.y) {}

  float length() const { return to - from; }

  float from = 0, to = 0;
};
Span spanOf(const Transform& place, Axis axis);  // measured from the rectangle's anchors
// A way along an axis, in the direction in which one reads, as a way in space.
constexpr Vec2 along(Axis axis, float way) {
  return axis == Axis::Horizontal ? Vec2{way, 0} : Vec2{0, -way};
}

// How far content gives way when it is pulled so far beyond its end. The farther, the
// harder it gets.
float rubber(float pulled, float size);

// Where in this window a finger has taken what it drags. The way that began the drag counts, too.
Vec2 takenAt(const Ref<Transform>& window, const PointerEvent& event);

// How fast a finger flings what this window shows, in the window's units a second. A finger that
// the system took flings nothing.
Vec2 flingIn(const Ref<Transform>& window, const PointerEvent& event, bool sideways = true,
             bool upright = true);

// The steps by which the mouse wheel moves content. Content that moves along one axis alone takes
// the larger part of the turn.
Vec2 wheelSteps(const PointerEvent& event, bool sideways, bool upright);

// A glide: how content goes on when nobody holds it.
struct Glide {
  // The content's next place on an axis, when it has to come back so far from beyond its end.
  float next(float at, float back, float& speed, float seconds) const;

  bool springs;  // whether content springs back, within about `elasticity` seconds
  float elasticity;
  bool inertia;  // whether content glides on, keeping `slowing` of its speed for each second
  float slowing;
};

// Whoever stops a gliding list by a touch means nothing that stands in it, so this prevents the
// click. The list's speed is in units a second.
void catchGlide(Vec2 speed, PointerEvent& event);

// Makes the viewport of a list leave this room to scrollbars on the right and below.
void leaveRoom(const Ref<Transform>& viewport, Vec2 room);

// A scrollbar that a list listens to.
class HeardBar {
 public:
  // Listens to this bar from now on, and no more to the one before. None ends the listening.
  // Answers whether the bar is another one.
  template <class Owner>
  bool hear(const Ref<Scrollbar>& bar, Owner* owner, void (Owner::*follow)(float)) {
    if (heard_ == bar) return false;
    change(bar, {owner, follow});
    return true;
  }
  // Whether a finger holds the bar: then nothing else moves what the bar shows.
  bool held() const { return heard_ && heard_->held(); }

 private:
  void change(const Ref<Scrollbar>& bar, const Callback<void(float)>& listener);

  Weak<Scrollbar> heard_;
};

}  // namespace engine
