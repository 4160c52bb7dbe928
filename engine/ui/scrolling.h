#pragma once
#include "engine/ui/layout.h"
#include "engine/ui/slider.h"

// What all have in common that scroll something.
namespace engine {

// A vector's part on an axis: `position.*on(axis)`.
constexpr float Vec2::*on(Axis axis) { return axis == Axis::Horizontal ? &Vec2::x : &Vec2::y; }

// What a rectangle takes up on an axis, as one reads: from left to right, or from above down.
struct Span {
  Span() = default;
  Span(float from, float to) : from(from), to(to) {}
  Span(const Rect& box, Axis axis)
      : from(axis == Axis::Horizontal ? box.x : -box.top()),
        to(axis == Axis::Horizontal ? box.right() : -box.y) {}

  float length() const { return to - from; }

  float from = 0, to = 0;
};
Span spanOf(const Transform& place, Axis axis);  // from its anchors
// The same way in space.
constexpr Vec2 along(Axis axis, float way) {
  return axis == Axis::Horizontal ? Vec2{way, 0} : Vec2{0, -way};
}

// How far content gives way that is pulled so far beyond its end. The farther, the harder it gets.
float rubber(float pulled, float size);

// Where in this window a finger has taken what it drags: the way that began the drag counts.
Vec2 takenAt(const Ref<Transform>& window, const PointerEvent& event);

// How fast the finger flings what this window shows, in its units. One that the system took flings nothing.
Vec2 flingIn(const Ref<Transform>& window, const PointerEvent& event, bool sideways = true,
             bool upright = true);

// The steps by which the wheel moves content. What goes along one axis alone takes the larger part for it.
Vec2 wheelSteps(const PointerEvent& event, bool sideways, bool upright);

// How content goes on that nobody holds.
struct Glide {
  // Its next place on an axis, when it has to come back so far from beyond its end.
  float next(float at, float back, float& speed, float seconds) const;

  bool springs;  // back, within about so many seconds
  float elasticity;
  bool inertia;  // keeps this share of its speed for each second
  float slowing;
};

// Whoever stops a list by a touch means nothing that stands in it: its speed is in units a second.
void catchGlide(Vec2 speed, PointerEvent& event);

// The viewport of a list leaves this room to bars on the right and below.
void leaveRoom(const Ref<Transform>& viewport, Vec2 room);

// A bar that somebody listens to.
class HeardBar {
 public:
  // Whether it is another one than before. None: he listens no more.
  template <class Owner>
  bool hear(const Ref<Scrollbar>& bar, Owner* owner, void (Owner::*follow)(float)) {
    if (heard_ == bar) return false;
    change(bar, {owner, follow});
    return true;
  }
  // By a finger, under which nothing else moves what it shows.
  bool held() const { return heard_ && heard_->held(); }

 private:
  void change(const Ref<Scrollbar>& bar, const Callback<void(float)>& listener);

  Weak<Scrollbar> heard_;
};

}  // namespace engine
