#include "engine/ui/pointer.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/frame/input.h"
#include "engine/frame/loop.h"
#include "engine/ui/selectable.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

// A control that heard a press or a drag begin, and will hear the end.
struct Held {
  Weak<Component> control;
  bool answered;  // then
};
using Controls = std::vector<Held>;

struct Finger {
  PointerEvent event;
  Weak<SceneObject> under;
  bool landedHere = false;
  Weak<SceneObject> hovered;  // the one that has heard it come
  bool isDown = true;
  Ref<SceneObject> clickable;  // what a click would reach
  Ref<SceneObject> draggable;
  bool dragging = false;
  Controls pressed, dragged;
  std::vector<Weak<Component>> lost;  // controls that were let go of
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

// A handler that is switched off leaves its finger to those above.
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

// Controls of a finger

bool answers(const Component& control) {
  auto* selectable = dynamic_cast<const Selectable*>(&control);
  return !selectable || selectable->answers();
}

bool isOn(const SceneObject& object, const Controls& controls) {
  return std::ranges::any_of(controls, [&](const Held& held) {
    Ref<Component> control = held.control;
    return control && control->object().get() == &object;
  });
}

bool belongsToAnother(const Ref<SceneObject>& object, const Finger& finger) {
  if (!object || state().fingers.size() < 2) return false;
  for (const Ref<Component>& component : object->components()) {
    auto* handler = dynamic_cast<DragHandler*>(component.get());
    if (handler && handler->takesAllFingers()) return false;
  }
  return std::ranges::any_of(state().fingers, [&](const auto& entry) {
    const Finger& other = entry.second;
    return &other != &finger && (isOn(*object, other.pressed) || isOn(*object, other.dragged));
  });
}

auto findIn(Controls& controls, const Component& control) {
  return std::ranges::find_if(
      controls, [&](const Held& held) { return held.control.lock().get() == &control; });
}

template <class Handler>
void call(Component& control, void (Handler::*what)(PointerEvent&), PointerEvent& event) {
  auto& handler = dynamic_cast<Handler&>(control);
  guarded("pointer on " + control.name(), [&] { (handler.*what)(event); });
}

template <class Handler>
void begin(Component& control, Controls& controls, void (Handler::*what)(PointerEvent&),
           PointerEvent& event) {
  if (findIn(controls, control) != controls.end()) return;
  controls.push_back({Ref(&control), answers(control)});
  call(control, what, event);
}
template <class Handler>
void begin(const Ref<SceneObject>& object, Controls& controls, void (Handler::*what)(PointerEvent&),
           PointerEvent& event) {
  if (!object) return;
  for (const Ref<Component>& component : std::vector(object->components())) {
    bool hears = component->running() && dynamic_cast<Handler*>(component.get());
    if (hears) begin(*component, controls, what, event);
  }
}

template <class Handler>
void end(Component& control, Controls& controls, void (Handler::*what)(PointerEvent&),
         PointerEvent& event) {
  auto held = findIn(controls, control);
  if (held == controls.end()) return;
  controls.erase(held);
  call(control, what, event);
}
template <class Handler>
void end(Controls& controls, void (Handler::*what)(PointerEvent&), PointerEvent& event) {
  for (const Held& held : Controls(controls)) {  // some may be let go meanwhile
    if (Ref<Component> control = held.control) end(*control, controls, what, event);
  }
  controls.clear();
}

void letGoOfUnseen(const Controls& controls) {
  for (const Held& held : Controls(controls)) {
    Ref<Component> control = held.control;
    if (!control) continue;
    bool isOff = held.answered && !answers(*control);
    if (isOff || isHidden(*control->object())) Pointers::letGo(*control);
  }
}

// What a finger does

// A slider in an entry that can be clicked keeps the whole finger.
bool keepsClick(const Ref<SceneObject>& pressed, const Finger& finger) {
  bool isControl = pressed && pressed == finger.draggable && pressed->get<Selectable>();
  return isControl && finger.clickable && pressed != finger.clickable &&
         pressed->transform()->isChildOf(finger.clickable->transform());
}

void press(Finger& finger) {
  PointerEvent& event = finger.event;
  event.pressedAt = event.position;
  event.dragDistance = std::max(event.dragDistance, Touch::leastDrag());
  finger.landedHere = static_cast<bool>(event.object);
  finger.clickable = whoHandles<ClickHandler>(event.object);
  finger.draggable = whoHandles<DragHandler>(event.object);
  event.pressed = whoHandles<PressHandler>(event.object);
  if (!event.pressed) event.pressed = finger.clickable;
  if (keepsClick(event.pressed, finger)) finger.clickable = none;
  if (belongsToAnother(event.pressed, finger)) event.pressed = none;
  event.eligibleForClick = static_cast<bool>(event.pressed);
  Pointers::select(whoHandles<SelectHandler>(event.object));
  begin(event.pressed, finger.pressed, &PressHandler::onPointerDown, event);
  if (!belongsToAnother(finger.draggable, finger)) {
    tell(finger.draggable, &DragHandler::onInitializePotentialDrag, event);
  }
}

void beginDrag(Finger& finger) {
  PointerEvent& event = finger.event;
  finger.dragging = !belongsToAnother(finger.draggable, finger);
  if (finger.dragging) {
    begin(finger.draggable, finger.dragged, &DragHandler::onBeginDrag, event);
  }
  if (event.pressed == finger.draggable) return;
  end(finger.pressed, &PressHandler::onPointerUp, event);  // a drag is no press any more
  event.eligibleForClick = false;
  event.pressed = none;
}

void drag(Finger& finger, const Touch& touch) {
  PointerEvent& event = finger.event;
  if (!finger.draggable || event.movement == Vec2()) return;
  event.movement = touch.dragged(event.dragDistance);
  if (!finger.dragging && touch.drags(event.dragDistance)) beginDrag(finger);
  for (const Held& held : Controls(finger.dragged)) {
    Ref<Component> control = held.control;
    bool hears = control && findIn(finger.dragged, *control) != finger.dragged.end();
    if (hears) call(*control, &DragHandler::onDrag, event);
  }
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

void release(Finger& finger, const Touch& touch) {
  PointerEvent& event = finger.event;
  const bool canceled = touch.phase == TouchPhase::Canceled;
  if (!canceled) drag(finger, touch);  // as far as it went since the last frame
  event.canceled = canceled;
  end(finger.pressed, &PressHandler::onPointerUp, event);
  bool stillThere = finger.clickable && whoHandles<ClickHandler>(event.object) == finger.clickable;
  if (event.eligibleForClick && stillThere && !canceled) {
    tell(finger.clickable, &ClickHandler::onPointerClick, event);
  }
  end(finger.dragged, &DragHandler::onEndDrag, event);
  hoverOver(finger, none);
}

// Within the rectangle, and neither nearer nor farther than the camera sees.
bool isSeenAt(const Ref<Transform>& place, const Vec2& point, const Ref<Camera>& camera) {
  constexpr float screenDepth = 2000;  // of what lies on the screen itself
  if (!containsScreenPoint(place, point, camera)) return false;
  if (!camera) return std::abs(place->position().z) <= screenDepth;
  float depth = camera->worldToScreen(*screenToWorld(place, point, camera)).z;
  return depth >= camera->nearPlane && depth <= camera->farPlane;
}

Ref<Camera> cameraOf(const Ref<SceneObject>& object) {
  Ref<Canvas> canvas = object ? Canvas::above(object) : none;
  return canvas ? canvas->eventCamera() : none;
}

void wheel(const Vec2& position, const Vec2& steps) {
  std::vector<Ref<SceneObject>> under;
  Pointers::castAll(position, under);
  if (under.empty()) return;
  PointerEvent event;
  event.position = event.pressedAt = position;
  event.scroll = steps;
  event.object = under.front();
  event.camera = cameraOf(event.object);
  tell(whoHandles<ScrollHandler>(event.object), &ScrollHandler::onScroll, event);
}

void follow(Finger& finger, const Touch& touch) {
  PointerEvent& event = finger.event;
  event.pointer = touch.fingerId;
  event.position = touch.position;
  event.movement = touch.movement;
  event.speed = touch.speed;
  event.time = touch.time;
  static std::vector<Ref<SceneObject>> under;
  Pointers::castAll(touch.position, under);
  finger.under = under.empty() ? none : under.front();
  under.clear();
  hoverOver(finger, finger.under);
  if (event.object && touch.phase == TouchPhase::Began) event.camera = cameraOf(event.object);
  switch (touch.phase) {
    case TouchPhase::Began: return press(finger);
    case TouchPhase::Moved:
    case TouchPhase::Stationary: return drag(finger, touch);
    case TouchPhase::Ended:
    case TouchPhase::Canceled: return release(finger, touch);
  }
}

}  // namespace

void Pointers::castAll(const Vec2& position, std::vector<Ref<SceneObject>>& found) {
  found.clear();
  for (const Ref<Canvas>& canvas : canvasesFrontFirst()) {
    std::vector<Ref<Graphic>> targets = pointerTargets(canvas);
    Ref<Camera> camera = canvas->eventCamera();
    for (size_t i = targets.size(); i-- > 0;) {  // the last one was drawn on top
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

void Pointers::joinDrag(Component& control, PointerEvent& event) {
  auto entry = state().fingers.find(event.pointer);
  if (entry == state().fingers.end()) return;
  Finger& finger = entry->second;
  bool hears = control.running() && !belongsToAnother(control.object(), finger);
  if (hears) begin(control, finger.dragged, &DragHandler::onBeginDrag, event);
}

void Pointers::claimDrag(const Component& control, const PointerEvent& event) {
  auto entry = state().fingers.find(event.pointer);
  if (entry == state().fingers.end()) return;
  Controls& controls = entry->second.dragged;
  PointerEvent last = event;
  last.canceled = true;
  for (const Held& held : Controls(controls)) {
    Ref<Component> other = held.control;
    if (other && other.get() != &control) end(*other, controls, &DragHandler::onEndDrag, last);
  }
}

void Pointers::letGo(Component& control) {
  for (auto& [id, finger] : state().fingers) {
    PointerEvent last = finger.event;
    last.canceled = true;
    bool isPressed = findIn(finger.pressed, control) != finger.pressed.end();
    if (isPressed) {
      finger.event.eligibleForClick = false;
      finger.lost.emplace_back(&control);
    }
    end(control, finger.pressed, &PressHandler::onPointerUp, last);
    end(control, finger.dragged, &DragHandler::onEndDrag, last);
  }
}

void Pointers::takeBack(Component& control) {
  for (auto& [id, finger] : state().fingers) {
    auto isIt = [&](const Weak<Component>& lost) { return lost.lock().get() == &control; };
    const bool wasLost = std::erase_if(finger.lost, isIt) > 0;
    if (!wasLost || !finger.isDown || belongsToAnother(control.object(), finger)) continue;
    finger.dragging = false;
    finger.draggable = finger.event.pressed = control.object();
    begin(control, finger.pressed, &PressHandler::onPointerDown, finger.event);
  }
}

void Pointers::step() {
  if (auto turned = Input::wheel()) wheel(turned->position, turned->steps);
  if (selected() && isHidden(*selected())) select(none);
  std::map<int, Finger>& fingers = state().fingers;
  std::erase_if(fingers, [](const auto& entry) { return !entry.second.isDown; });
  for (auto& [id, finger] : fingers) {
    letGoOfUnseen(finger.pressed);
    letGoOfUnseen(finger.dragged);
  }
  for (const Touch& touch : std::vector(Input::touches())) {
    if (touch.phase == TouchPhase::Began) fingers[touch.fingerId] = {};
    Finger& finger = fingers[touch.fingerId];
    follow(finger, touch);
    finger.isDown = touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
  }
}

}  // namespace engine
