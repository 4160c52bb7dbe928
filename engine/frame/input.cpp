#include "engine/frame/input.h"

#include <algorithm>

namespace engine {

namespace {

// A finger as last reported; the frame's touches follow it.
struct Finger {
  int id;
  Vec2 position;
  TouchPhase end = TouchPhase::Began;  // Ended or Canceled once it is gone
  bool listed = false;

  bool down() const { return end == TouchPhase::Began; }
};

struct State {
  std::vector<Finger> fingers;
  std::vector<Touch> touches;
  bool escapeHeld = false, escapeDown = false;
  bool escapePressed = false;  // since the last frame, even if it is held no more
  bool multiTouch = true;
  std::optional<WheelTurn> nextWheel, wheel;
  std::string nextTyped, typed;
};

State& state() {
  static State state;
  return state;
}

Finger* findDown(int id) {
  for (Finger& finger : state().fingers) {
    if (finger.id == id && finger.down()) return &finger;
  }
  return nullptr;
}

int freeId() {
  auto& fingers = state().fingers;
  int id = 0;
  while (std::ranges::find(fingers, id, &Finger::id) != fingers.end()) ++id;
  return id;
}

void leave(int id, TouchPhase how) {
  if (Finger* finger = findDown(id)) finger->end = how;
}

Touch next(const Finger& finger, const std::vector<Touch>& before) {
  if (!finger.listed) return {finger.id, finger.position, {}, TouchPhase::Began};
  Vec2 movement =
      finger.position - std::ranges::find(before, finger.id, &Touch::fingerId)->position;
  TouchPhase phase = finger.end;
  if (finger.down()) phase = movement == Vec2{} ? TouchPhase::Stationary : TouchPhase::Moved;
  return {finger.id, finger.position, movement, phase};
}

}  // namespace

const std::vector<Touch>& Input::touches() { return state().touches; }
std::optional<WheelTurn> Input::wheel() { return state().wheel; }
const std::string& Input::typed() { return state().typed; }
bool Input::escapeDown() { return state().escapeDown; }
bool Input::multiTouch() { return state().multiTouch; }
void Input::setMultiTouch(bool on) { state().multiTouch = on; }

int Input::press(const Vec2& position) {
  auto& fingers = state().fingers;
  if (!state().multiTouch && std::ranges::any_of(fingers, &Finger::down)) return -1;
  int id = freeId();
  fingers.push_back({id, position});
  return id;
}

void Input::move(int fingerId, const Vec2& position) {
  if (Finger* finger = findDown(fingerId)) finger->position = position;
}

void Input::lift(int fingerId) { leave(fingerId, TouchPhase::Ended); }
void Input::cancel(int fingerId) { leave(fingerId, TouchPhase::Canceled); }
void Input::setEscape(bool held) {
  state().escapeHeld = held;
  state().escapePressed |= held;
}

void Input::type(const std::string& text) { state().nextTyped += text; }

void Input::turnWheel(const Vec2& position, const Vec2& steps) {
  Vec2 before = state().nextWheel ? state().nextWheel->steps : Vec2();
  state().nextWheel = {position, before + steps};
}

void Input::beginFrame() {
  State& now = state();
  now.wheel = std::exchange(now.nextWheel, {});
  now.typed = std::exchange(now.nextTyped, {});
  now.escapeDown = std::exchange(now.escapePressed, false) || now.escapeHeld;

  std::vector<Touch> touches;
  for (const Finger& finger : now.fingers) touches.push_back(next(finger, now.touches));
  now.touches = std::move(touches);

  // A finger that came and went within one frame still has its end to show.
  std::erase_if(now.fingers, [](const Finger& finger) { return finger.listed && !finger.down(); });
  for (Finger& finger : now.fingers) finger.listed = true;
}

void Input::reset() { state() = {}; }

}  // namespace engine
