#include "engine/ui/pointer.h"

#include <algorithm>
#include <map>

#include "engine/frame/input.h"
#include "engine/frame/loop.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

constexpr float dragDistance = 10;  // pixels

struct Finger {
  PointerEvent event;
  Ref<SceneObject> clickable;  // what a click would reach
  Ref<SceneObject> draggable;
  bool dragging = false;
};

struct State {
  std::map<int, Finger> fingers;
  Weak<SceneObject> front;
  Weak<SceneObject> selected;
};

State& state() {
  static State& state = Loop::untilEnd<State>();
  return state;
}

template <class Handler>
Ref<SceneObject> whoHandles(Ref<SceneObject> object) {
  while (object && !object->get<Handler>()) object = object->parent();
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

void press(Finger& finger) {
  PointerEvent& event = finger.event;
  event.eligibleForClick = true;
  event.pressedAt = event.position;
  finger.clickable = whoHandles<ClickHandler>(event.object);
  finger.draggable = whoHandles<DragHandler>(event.object);
  event.pressed = whoHandles<PressHandler>(event.object);
  if (!event.pressed) event.pressed = finger.clickable;
  Pointers::select(whoHandles<SelectHandler>(event.object));
  tell(event.pressed, &PressHandler::onPointerDown, event);
  tell(finger.draggable, &DragHandler::onPossibleDrag, event);
}

void drag(Finger& finger) {
  PointerEvent& event = finger.event;
  if (!finger.draggable || event.movement == Vec2()) return;
  if (!finger.dragging) {
    if (distance(event.position, event.pressedAt) < dragDistance) return;
    finger.dragging = true;
    tell(finger.draggable, &DragHandler::onBeginDrag, event);
    if (event.pressed != finger.draggable) {  // it belongs to somebody else now
      tell(event.pressed, &PressHandler::onPointerUp, event);
      event.eligibleForClick = false;
      event.pressed = none;
    }
  }
  tell(finger.draggable, &DragHandler::onDrag, event);
}

void release(Finger& finger, bool canceled) {
  PointerEvent& event = finger.event;
  tell(event.pressed, &PressHandler::onPointerUp, event);
  bool stillThere = finger.clickable && whoHandles<ClickHandler>(event.object) == finger.clickable;
  if (event.eligibleForClick && stillThere && !canceled) {
    tell(finger.clickable, &ClickHandler::onPointerClick, event);
  }
  if (finger.dragging) tell(finger.draggable, &DragHandler::onEndDrag, event);
  tell(whoHandles<HoverHandler>(event.object), &HoverHandler::onPointerExit, event);
}

void hover(PointerEvent& event, const Ref<SceneObject>& object) {
  Ref<SceneObject> before = whoHandles<HoverHandler>(event.object);
  Ref<SceneObject> now = whoHandles<HoverHandler>(object);
  if (before != now) tell(before, &HoverHandler::onPointerExit, event);
  event.object = object;
  if (before != now) tell(now, &HoverHandler::onPointerEnter, event);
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
  static std::vector<Ref<SceneObject>> under;
  Pointers::castAll(touch.position, under);
  hover(event, under.empty() ? none : under.front());
  if (event.object && touch.phase == TouchPhase::Began) event.camera = cameraOf(event.object);
  under.clear();
  switch (touch.phase) {
    case TouchPhase::Began: return press(finger);
    case TouchPhase::Moved:
    case TouchPhase::Stationary: return drag(finger);
    case TouchPhase::Ended:
    case TouchPhase::Canceled: return release(finger, touch.phase == TouchPhase::Canceled);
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
      if (!containsScreenPoint(object.transform(), position, camera)) continue;
      if (ClipArea::hides(position, object, camera) || !letThrough(object, position)) continue;
      found.push_back(targets[i]->object());
    }
  }
  state().front = found.empty() ? none : found.front();
}

Ref<SceneObject> Pointers::front() { return state().front; }

Ref<SceneObject> Pointers::selected() { return state().selected; }

void Pointers::select(const Ref<SceneObject>& object) {
  Ref<SceneObject> before = state().selected;
  if (before == object) return;
  state().selected = object;
  PointerEvent event;
  event.object = object;
  tell(before, &SelectHandler::onDeselect, event);
  tell(object, &SelectHandler::onSelect, event);
}

void Pointers::submit() {
  PointerEvent event;
  event.object = selected();
  tell(event.object, &SubmitHandler::onSubmit, event);
}

void Pointers::step() {
  if (auto turned = Input::wheel()) wheel(turned->position, turned->steps);
  for (const Touch& touch : std::vector(Input::touches())) {
    if (touch.phase == TouchPhase::Began) state().fingers[touch.fingerId] = {};
    Finger finger = state().fingers[touch.fingerId];
    follow(finger, touch);
    bool over = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
    if (over) {
      state().fingers.erase(touch.fingerId);
    } else {
      state().fingers[touch.fingerId] = finger;
    }
  }
}

}  // namespace engine
