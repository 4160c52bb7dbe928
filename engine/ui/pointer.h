#pragma once
#include <vector>

#include "engine/base/log.h"
#include "engine/frame/input.h"
#include "engine/frame/time.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {

// What a finger does to the user interface. Handlers get one and the same event all the way.
struct PointerEvent : Touch {  // whose movement counts since the press as a drag begins
  PointerEvent() { time = Time::realNow(); }

  int pointer = 0;
  int button = 0;  // fingers only have the first one
  Vec2 pressedAt;
  Vec2 scroll;                    // steps of the wheel
  Ref<Camera> camera;             // which shows the object; none: it lies on the screen
  Ref<SceneObject> object;        // under it, the front one
  Ref<SceneObject> pressed;       // which took the press
  bool eligibleForClick = false;  // handlers may clear it
  float dragDistance = 10;        // from which on it drags, in pixels; set with the press
  bool canceled = false;  // an end without a lift: the system took the finger, or its control went
};
BOOST_DESCRIBE_STRUCT(PointerEvent, (Touch),
                      (pointer, button, pressedAt, scroll, camera, object, pressed,
                       eligibleForClick, dragDistance, canceled))

// Components that want to hear of fingers derive from these. The object under the finger or the nearest
// one above it that has a handler gets the event.
//
// A control belongs to one finger from its press, or the beginning of its drag, and meanwhile hears of no
// other. Whoever heard such a beginning hears the end once, whatever happens: also when he is hidden or
// switched off, or the system takes the finger away.
class HoverHandler {
 public:
  virtual ~HoverHandler() = default;
  virtual void onPointerEnter(PointerEvent&) {}
  virtual void onPointerExit(PointerEvent&) {}
};
class PressHandler {
 public:
  virtual ~PressHandler() = default;
  virtual void onPointerDown(PointerEvent&) {}
  virtual void onPointerUp(PointerEvent&) {}
  // Also one that has landed there before, and holds nothing else: a thumb that waits for a stick.
  virtual bool takesWaitingFingers() const { return false; }
};
class ClickHandler {
 public:
  virtual ~ClickHandler() = default;
  virtual void onPointerClick(PointerEvent&) = 0;
};
class DragHandler {
 public:
  virtual ~DragHandler() = default;
  // A finger has come down on it, or on whatever stands in it: what glides there stops.
  virtual void onLanding(PointerEvent&) {}
  virtual void onInitializePotentialDrag(PointerEvent&) {}  // with the press
  virtual void onBeginDrag(PointerEvent&) {}
  virtual void onDrag(PointerEvent&) {}
  virtual void onEndDrag(PointerEvent&) {}
  // Else they are left to those above.
  virtual bool takesDrags() const { return true; }
  // A list along one axis leaves a drag along the other one to whatever around it scrolls that way.
  virtual bool scrolls(Transform::Axis) const { return false; }
  // Hears every finger, as for a pinch.
  virtual bool takesAllFingers() const { return false; }
};

class ScrollHandler {
 public:
  virtual ~ScrollHandler() = default;
  virtual void onScroll(PointerEvent&) = 0;
  virtual bool takesScrolls() const { return true; }
};
// Of the one object that is selected: by a press, or by `Pointers::select`.
class SelectHandler {
 public:
  virtual ~SelectHandler() = default;
  virtual void onSelect(PointerEvent&) {}
  virtual void onDeselect(PointerEvent&) {}
};
class SubmitHandler {
 public:
  virtual ~SubmitHandler() = default;
  virtual void onSubmit(PointerEvent&) = 0;
};

// Stands on an object and decides whether fingers reach it and what is below.
class PointerFilter {
 public:
  virtual ~PointerFilter() = default;
  virtual bool letsThrough(const Vec2& position) const = 0;
};

// Tells the running handlers of one object, each guarded on its own. False when it has none.
template <class Handler>
bool tell(const Ref<SceneObject>& object, void (Handler::*what)(PointerEvent&),
          PointerEvent& event) {
  bool told = false;
  if (!object || !object->activeInHierarchy()) return false;
  for (const Ref<Component>& component : std::vector(object->components())) {
    auto* handler = dynamic_cast<Handler*>(component.get());
    if (!handler || !component->enabled()) continue;
    guarded("pointer on " + object->name(), [&] { (handler->*what)(event); });
    told = true;
  }
  return told;
}

class Pointers {
 public:
  // Everything of the user interface under a point of the screen, the front one first. The list is the
  // caller's, so that it can be used again.
  static void castAll(const Vec2& position, std::vector<Ref<SceneObject>>& found);
  // The front one under a finger, until the frame after it has left.
  static Ref<SceneObject> under(int finger);
  // Whether it landed on any of them.
  static bool landedHere(int finger);
  // All fingers go on as if they had landed beside the user interface.
  static void passOn();

  static Ref<SceneObject> selected();
  static void select(const Ref<SceneObject>& object);  // or none
  // What the selected one does when somebody presses return.
  static void submit();

  // Within a press, or the beginning of a drag: another control takes part in it, and hears this beginning, all
  // steps and the end. Nobody takes part twice.
  static void joinPress(Component& control, PointerEvent& event);
  static void joinDrag(Component& control, PointerEvent& event);
  // The drag is this control's alone from now on: for the others it has ended.
  static void claimDrag(const Component& control, const PointerEvent& event);
  // For the control the finger is gone. Components that stop running are let go by themselves.
  static void letGo(Component& control);

  // For the frame loop: casts under every finger, then tells what they did.
  static void step();
};

}  // namespace engine
