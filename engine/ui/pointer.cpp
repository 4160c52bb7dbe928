#include "engine/ui/pointer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/ui/selectable.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

bool answers(const Component& control) {
  auto* selectable = dynamic_cast<const Selectable*>(&control);
  return !selectable || selectable->answers();
}

// The controls that heard a press or a drag of one finger begin, and will hear its end.
template <class Handler, auto beginning, auto ending>
class Holds {
 public:
  void begin(Component& control, PointerEvent& event) {
    if (find(control) != all_.end()) return;
    all_.push_back({Ref(&control), answers(control)});
    call(control, beginning, event);
  }
  void begin(const Ref<SceneObject>& object, PointerEvent& event) {
    if (!object) return;
    for (const Ref<Component>& component : std::vector(object->components())) {
      bool hears = component->running() && dynamic_cast<Handler*>(component.get());
      if (hears) begin(*component, event);
    }
  }
  bool end(Component& control, PointerEvent& event) {
    auto held = find(control);
    if (held == all_.end()) return false;
    all_.erase(held);
    call(control, ending, event);
    return true;
  }
  void end(PointerEvent& event) {
    forEach([&](Component& control) { end(control, event); });
  }

  // Visits all held controls. The visited ones may have others let go.
  template <class Visit>
  void forEach(Visit visit) {
    for (const Held& held : std::vector(all_)) {
      Ref<Component> control = held.control;
      if (control && find(*control) != all_.end()) visit(*control);
    }
  }
  void letGoOfUnseen() {
    forEach([&](Component& control) {
      bool isOff = find(control)->answered && !answers(control);
      if (isOff || isHidden(*control.object())) Pointers::letGo(control);
    });
  }
  static void call(Component& control, void (Handler::*what)(PointerEvent&), PointerEvent& event) {
    auto& handler = dynamic_cast<Handler&>(control);
    guarded("pointer on " + control.name(), [&] { (handler.*what)(event); });
  }

  bool empty() const { return all_.empty(); }
  bool isOn(const SceneObject& object) const {
    return std::ranges::any_of(all_, [&](const Held& held) {
      Ref<Component> control = held.control;
      return control && control->object().get() == &object;
    });
  }

 private:
  struct Held {
    Weak<Component> control;
    bool answered;  // whether the control answered when the finger came
  };
  auto find(const Component& control) {
    return std::ranges::find_if(
        all_, [&](const Held& held) { return held.control.lock().get() == &control; });
  }

  std::vector<Held> all_;
};

struct Finger {
  PointerEvent event;
  Weak<SceneObject> under;
  bool landedHere = false;
  Weak<SceneObject> hovered;  // the object that has heard the finger come
  bool isDown = true;
  // When the finger had gone as far as in a pinch.
  double wentAt = -std::numeric_limits<double>::infinity();
  Ref<SceneObject> clickable;  // the object that a click would reach
  Ref<SceneObject> draggable;
  bool dragging = false;
  Holds<PressHandler, &PressHandler::onPointerDown, &PressHandler::onPointerUp> pressed;
  Holds<DragHandler, &DragHandler::onBeginDrag, &DragHandler::onEndDrag> dragged;
};

struct State {
  std::map<int, Finger> fingers;
  Weak<SceneObject> selected;
};

State& state() {
  static State& state = Loop::untilEnd<State>();
  return state;
}

template <class Handler>
bool takes(const Handler&) {
  return true;
}
bool takes(const DragHandler& handler) { return handler.takesDrags(); }
bool takes(const ScrollHandler& handler) { return handler.takesScrolls(); }

// The nearest object from here up that handles this kind of event. A handler that is switched off
// leaves the finger to those above.
template <class Handler>
Ref<SceneObject> whoHandles(Ref<SceneObject> object) {
  auto handles = [](const Ref<Component>& component) {
    auto* handler = component->running() ? dynamic_cast<Handler*>(component.get()) : nullptr;
    return handler && takes(*handler);
  };
  while (object && std::ranges::none_of(object->components(), handles)) object = object->parent();
  return object;
}

bool letThrough(const SceneObject& object, const Vec2& position) {
  for (Ref<SceneObject> place(const_cast<SceneObject*>(&object)); place; place = place->parent()) {
    for (const Ref<PointerFilter>& filter : place->all<PointerFilter>()) {
      if (!filter->letsThrough(position)) return false;
    }
  }
  return true;
}

// Whether any handler on that object answers yes.
template <class Handler, class... About>
bool says(const Ref<SceneObject>& object, bool (Handler::*what)(About...) const, About... about) {
  return std::ranges::any_of(object->components(), [&](const Ref<Component>& component) {
    auto* handler = dynamic_cast<Handler*>(component.get());
    return handler && (handler->*what)(about...);
  });
}

bool belongsToAnother(const Ref<SceneObject>& object, const Finger& finger) {
  if (!object || state().fingers.size() < 2) return false;
  if (says(object, &DragHandler::takesAllFingers)) return false;
  return std::ranges::any_of(state().fingers, [&](const auto& entry) {
    const Finger& other = entry.second;
    return &other != &finger && (other.pressed.isOn(*object) || other.dragged.isOn(*object));
  });
}

// What one finger does

Ref<Camera> cameraOf(const Ref<SceneObject>& object) {
  Ref<Canvas> canvas = object ? Canvas::above(object) : none;
  return canvas ? canvas->eventCamera() : none;
}

Ref<SceneObject> frontAt(const Vec2& position) {
  static std::vector<Ref<SceneObject>> found;
  Pointers::castAll(position, found);
  Ref<SceneObject> front = found.empty() ? none : found.front();
  found.clear();
  return front;
}

// Whether the pressed control keeps the finger from a click on what is around it. A slider in an
// entry that can be clicked does.
bool keepsClick(const Ref<SceneObject>& pressed, const Finger& finger) {
  bool isControl = pressed && pressed == finger.draggable && pressed->get<Selectable>();
  return isControl && finger.clickable && pressed != finger.clickable &&
         pressed->transform()->isChildOf(finger.clickable->transform());
}

void press(Finger& finger) {
  PointerEvent& event = finger.event;
  finger.dragging = false;
  event.pressedAt = event.position;
  event.camera = cameraOf(event.object);
  event.dragDistance = std::max(event.dragDistance, Touch::leastDrag());
  finger.landedHere = static_cast<bool>(event.object);
  finger.clickable = whoHandles<ClickHandler>(event.object);
  finger.draggable = whoHandles<DragHandler>(event.object);
  event.pressed = whoHandles<PressHandler>(event.object);
  if (!event.pressed) event.pressed = finger.clickable;
  if (keepsClick(event.pressed, finger)) finger.clickable = none;
  if (belongsToAnother(event.pressed, finger)) event.pressed = none;
  event.eligibleForClick = static_cast<bool>(event.pressed);
  for (Ref<SceneObject> place = event.object; place; place = place->parent()) {
    tell(place, &DragHandler::onLanding, event);
  }
  Pointers::select(whoHandles<SelectHandler>(event.object));
  finger.pressed.begin(event.pressed, event);
  if (!belongsToAnother(finger.draggable, finger)) {
    tell(finger.draggable, &DragHandler::onInitializePotentialDrag, event);
  }
}

// The control that stands by now where the finger has landed, and wants fingers that were
// there before it.
Ref<SceneObject> waitsFor(const Finger& finger) {
  if (!finger.pressed.empty() || !finger.dragged.empty()) return none;
  Ref<SceneObject> control = whoHandles<PressHandler>(frontAt(finger.event.landedAt));
  bool wants = control && says(control, &PressHandler::takesWaitingFingers);
  return wants && !belongsToAnother(control, finger) ? control : none;
}

// Who follows a drag: a list, or the page in which it stands, if only that scrolls this way.
Ref<SceneObject> whoScrolls(const Ref<SceneObject>& row, const Vec2& way) {
  const bool isUpright = std::abs(way.y) > std::abs(way.x);
  const Axis along = isUpright ? Axis::Vertical : Axis::Horizontal;
  const Axis across = isUpright ? Axis::Horizontal : Axis::Vertical;
  Ref<SceneObject> page = row;
  if (!says(row, &DragHandler::scrolls, across)) return row;
  while (page && !says(page, &DragHandler::scrolls, along)) {
    page = whoHandles<DragHandler>(page->parent());
  }
  return page ? page : row;
}

void beginDrag(Finger& finger) {
  PointerEvent& event = finger.event;
  finger.draggable = whoScrolls(finger.draggable, event.movement);
  finger.dragging = !belongsToAnother(finger.draggable, finger);
  if (finger.dragging) finger.dragged.begin(finger.draggable, event);
  if (event.pressed == finger.draggable) return;
  finger.pressed.end(event);  // a drag is no press any more
  event.eligibleForClick = false;
  event.pressed = none;
}

// How many pixels a finger goes before it pinches. Thumbs that tap in turn slip by some millimetres.
float leastPinch() { return device().dpi / 5; }

// Whether a finger has landed at a side of the screen, where thumbs lie that hold the phone.
bool isAtSide(const Touch& finger) {
  const auto width = static_cast<float>(device().screen.x), side = width / 20;
  return finger.landedAt.x < side || finger.landedAt.x > width - side;
}

// Two fingers that part or meet zoom, and click nothing, wherever they lift. When one of them has
// landed beside the user interface, both zoom what is there. Fingers beside one that rests, holds the
// phone, or drags something already do what they would do alone.
void beginPinch(Finger& finger) {
  constexpr double together = 0.3;  // seconds in which both set out
  finger.wentAt = finger.event.time;
  if (isAtSide(finger.event)) return;
  for (auto& [id, other] : state().fingers) {
    const bool isApart = !other.isDown || other.draggable || isAtSide(other.event);
    if (&other == &finger || isApart || finger.wentAt - other.wentAt > together) continue;
    finger.event.eligibleForClick = other.event.eligibleForClick = false;
    if (!finger.landedHere || !other.landedHere) finger.landedHere = other.landedHere = false;
  }
}

void drag(Finger& finger) {
  PointerEvent& event = finger.event;
  const float least = leastPinch();
  const bool begins = event.drags(least) && event.farthestBefore < least;
  if (begins && !finger.draggable) beginPinch(finger);
  if (!finger.draggable || event.movement == Vec2()) return;
  event.movement = event.dragged(event.dragDistance);
  if (!finger.dragging && event.drags(event.dragDistance)) beginDrag(finger);
  finger.dragged.forEach(
      [&](Component& control) { finger.dragged.call(control, &DragHandler::onDrag, event); });
}

void hoverOver(Finger& finger, const Ref<SceneObject>& object) {
  PointerEvent& event = finger.event;
  Ref<SceneObject> now = whoHandles<HoverHandler>(object), before = finger.hovered;
  bool changes = before != now;
  finger.hovered = now;
  if (changes && !belongsToAnother(before, finger)) {
    tell(before, &HoverHandler::onPointerExit, event);
  }
  event.object = object;
  if (changes && !belongsToAnother(now, finger)) tell(now, &HoverHandler::onPointerEnter, event);
}

// Whether the finger still is on what a click would reach. Buttons shrink a little as they are pressed,
// so that a finger at their edge lies beside them. It counts from somewhat nearer their middle, too.
bool isStillThere(const Finger& finger) {
  if (!finger.clickable) return false;
  auto isOn = [&](const Ref<SceneObject>& front) {
    return whoHandles<ClickHandler>(front) == finger.clickable;
  };
  if (isOn(finger.event.object)) return true;
  Ref<Transform> place = finger.clickable->transform();
  const Vec2 center = place->rect().center();
  Vec3 middle = place->toWorld({center.x, center.y, 0});
  if (Ref<Camera> camera = cameraOf(finger.clickable)) middle = camera->worldToScreen(middle);
  constexpr float nearer = 0.06f;
  return isOn(frontAt(lerp(finger.event.position, Vec2(middle.x, middle.y), nearer)));
}

void release(Finger& finger) {
  PointerEvent& event = finger.event;
  const bool canceled = event.phase == TouchPhase::Canceled;
  if (!canceled) drag(finger);  // the way that the finger went since the last frame
  event.canceled = canceled;
  finger.pressed.end(event);
  if (event.eligibleForClick && !canceled && isStillThere(finger)) {
    tell(finger.clickable, &ClickHandler::onPointerClick, event);
  }
  finger.dragged.end(event);
  hoverOver(finger, none);
}

// Whether a point of the screen lies within a rectangle, neither nearer nor farther than
// the camera sees.
bool isSeenAt(const Ref<Transform>& place, const Vec2& point, const Ref<Camera>& camera) {
  return containsScreenPoint(place, point, camera) &&
         isWithinDepth(*screenToWorld(place, point, camera), camera);
}

void wheel(const Vec2& position, const Vec2& steps) {
  PointerEvent event;
  event.position = event.pressedAt = position;
  event.scroll = steps;
  event.object = frontAt(position);
  event.camera = cameraOf(event.object);
  tell(whoHandles<ScrollHandler>(event.object), &ScrollHandler::onScroll, event);
}

void follow(Finger& finger, const Touch& touch) {
  PointerEvent& event = finger.event;
  static_cast<Touch&>(event) = touch;
  event.pointer = touch.fingerId;
  finger.under = frontAt(touch.position);
  hoverOver(finger, finger.under);
  if (touch.phase == TouchPhase::Began) return press(finger);
  if (!finger.isDown) return release(finger);
  if (Ref<SceneObject> control = waitsFor(finger)) {
    event.object = control;
    press(finger);
  }
  drag(finger);
}

}  // namespace

void Pointers::castAll(const Vec2& position, std::vector<Ref<SceneObject>>& found) {
  found.clear();
  for (const Ref<Canvas>& canvas : canvasesFrontFirst()) {
    std::vector<Ref<Graphic>> targets = pointerTargets(canvas);
    Ref<Camera> camera = canvas->eventCamera();
    for (size_t i = targets.size(); i-- > 0;) {  // from the front: the last one was drawn on top
      const SceneObject& object = *targets[i]->object();
      if (!isSeenAt(object.transform(), position, camera)) continue;
      if (ClipArea::hides(position, object, camera) || !letThrough(object, position)) continue;
      found.push_back(targets[i]->object());
    }
  }
}

Ref<SceneObject> Pointers::under(int finger) {
  auto found = state().fingers.find(finger);
  return found == state().fingers.end() ? none : found->second.under.lock();
}

bool Pointers::landedHere(int finger) {
  auto found = state().fingers.find(finger);
  return found != state().fingers.end() && found->second.landedHere;
}

void Pointers::passOn() {
  for (auto& [id, finger] : state().fingers) finger.landedHere = false;
}

Ref<SceneObject> Pointers::selected() { return state().selected; }

void Pointers::select(const Ref<SceneObject>& object) {
  Ref<SceneObject> before = state().selected;
  if (before == object) return;
  state().selected = object;
  PointerEvent event;
  event.object = object;
  tell(before, &SelectHandler::onDeselect, event);
  if (state().selected == object) tell(object, &SelectHandler::onSelect, event);
}

void Pointers::submit() {
  PointerEvent event;
  event.object = selected();
  tell(event.object, &SubmitHandler::onSubmit, event);
}

void Pointers::joinPress(Component& control, PointerEvent& event) {
  auto entry = state().fingers.find(event.pointer);
  if (entry != state().fingers.end()) entry->second.pressed.begin(control, event);
}

void Pointers::joinDrag(Component& control, PointerEvent& event) {
  auto entry = state().fingers.find(event.pointer);
  if (entry == state().fingers.end()) return;
  Finger& finger = entry->second;
  bool hears = control.running() && !belongsToAnother(control.object(), finger);
  if (hears) finger.dragged.begin(control, event);
}

void Pointers::claimDrag(const Component& control, const PointerEvent& event) {
  auto entry = state().fingers.find(event.pointer);
  if (entry == state().fingers.end()) return;
  auto& dragged = entry->second.dragged;
  PointerEvent last = event;
  last.canceled = true;
  dragged.forEach([&](Component& other) {
    if (&other != &control) dragged.end(other, last);
  });
}

void Pointers::letGo(Component& control) {
  for (auto& [id, finger] : state().fingers) {
    PointerEvent last = finger.event;
    last.canceled = true;
    if (finger.pressed.end(control, last)) finger.event.eligibleForClick = false;
    finger.dragged.end(control, last);
  }
}

void Pointers::step() {
  if (auto turned = Input::wheel()) wheel(turned->position, turned->steps);
  if (selected() && isHidden(*selected())) select(none);
  std::map<int, Finger>& fingers = state().fingers;
  std::erase_if(fingers, [](const auto& entry) { return !entry.second.isDown; });
  for (auto& [id, finger] : fingers) {
    finger.pressed.letGoOfUnseen();
    finger.dragged.letGoOfUnseen();
  }
  // First come the fingers that leave, in the order in which they left: so the last of two tabs
  // that are tapped at once stays chosen.
  std::vector<Touch> touches = Input::touches();
  std::ranges::stable_sort(touches, {}, [](const Touch& touch) {
    return touch.left() ? touch.time : std::numeric_limits<double>::infinity();
  });
  for (const Touch& touch : touches) {
    if (touch.phase == TouchPhase::Began) fingers[touch.fingerId] = {};
    Finger& finger = fingers[touch.fingerId];
    finger.isDown = !touch.left();
    follow(finger, touch);
  }
}

}  // namespace engine
