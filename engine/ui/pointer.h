#pragma once
#include <vector>

#include "engine/base/log.h"
#include "engine/frame/input.h"
#include "engine/frame/time.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {

// What a finger does to the user interface. All handlers get the same event, from the finger's
// landing to its end.
struct PointerEvent : Touch {  // as a drag begins, the movement counts from the press
  PointerEvent() { time = Time::realNow(); }

  int pointer = 0;
  int button = 0;  // always 0 for fingers, which have no other button
  Vec2 pressedAt;
  Vec2 scroll;                    // how far the mouse wheel was turned, in steps
  Ref<Camera> camera;             // the camera that shows the object; none on the screen itself
  Ref<SceneObject> object;        // the front object under the finger
  Ref<SceneObject> pressed;       // the object that took the press
  bool eligibleForClick = false;  // handlers may clear it to prevent a click
  float dragDistance = 10;        // pixels from which on the finger drags; set with the press
  // The finger's end wasn't a lift: the system took the finger, or its control has gone.
  bool canceled = false;
};
BOOST_DESCRIBE_STRUCT(PointerEvent, (Touch),
                      (pointer, button, pressedAt, scroll, camera, object, pressed,
                       eligibleForClick, dragDistance, canceled))

// Components that want to hear of fingers derive from these handlers. An event goes to the object
// under the finger, or to the nearest one above it that has a handler.
//
// A control belongs to one finger from its press, or the beginning of its drag, and meanwhile hears
// of no other. Whoever heard such a beginning hears the end once, whatever happens: also when he is
// hidden or switched off, or the system takes the finger away.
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
  // Whether the control also takes a finger that has landed there before it came, and holds nothing
  // else: such as a thumb that waits for a stick.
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
  // A finger has come down on the object, or on whatever stands in it: gliding lists stop then.
  virtual void onLanding(PointerEvent&) {}
  virtual void onInitializePotentialDrag(PointerEvent&) {}  // called together with the press
  virtual void onBeginDrag(PointerEvent&) {}
  virtual void onDrag(PointerEvent&) {}
  virtual void onEndDrag(PointerEvent&) {}
  // Whether the control takes drags; else they are left to handlers above it.
  virtual bool takesDrags() const { return true; }
  // Whether the object scrolls along this axis. A list leaves a drag along the other axis to
  // whatever around it scrolls that way.
  virtual bool scrolls(Transform::Axis) const { return false; }
  // Whether the control hears every finger, as for a pinch.
  virtual bool takesAllFingers() const { return false; }
};

class ScrollHandler {
 public:
  virtual ~ScrollHandler() = default;
  virtual void onScroll(PointerEvent&) = 0;
  virtual bool takesScrolls() const { return true; }
};
// Hears when its object is selected, by a press or by `Pointers::select`, and when it no longer is.
// Only one object is selected at a time.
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

// Tells an event to all running handlers of one object. When one fails, the others hear it all the
// same. False when the object has none.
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
  // Finds all objects of the user interface under a point of the screen, the front one first. The
  // list is the caller's, so that it can be used again.
  static void castAll(const Vec2& position, std::vector<Ref<SceneObject>>& found);
  // The front object under a finger, until the frame after it has left.
  static Ref<SceneObject> under(int finger);
  // Whether the finger landed on the user interface.
  static bool landedHere(int finger);
  // Lets all fingers go on as if they had landed beside the user interface.
  static void passOn();

  static Ref<SceneObject> selected();
  // Selects an object, or with none ends the selection.
  static void select(const Ref<SceneObject>& object);
  // Does what the selected object does when somebody presses return.
  static void submit();

  // To be called within a press, or the beginning of a drag: another control takes part in it, and
  // hears this beginning, all steps and the end. Nobody takes part twice.
  static void joinPress(Component& control, PointerEvent& event);
  static void joinDrag(Component& control, PointerEvent& event);
  // Gives a drag to this control alone from now on: for all others it has ended.
  static void claimDrag(const Component& control, const PointerEvent& event);
  // Ends everything that fingers do with this control. Components that stop running are let go
  // by themselves.
  static void letGo(Component& control);

  // Finds out what is under every finger, then tells what the fingers did. The frame
  // loop calls this.
  static void step();
};

}  // namespace engine
