#include "engine/frame/input.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace engine {

namespace {

// Where and when the screen reported a finger.
struct Report {
  double time;
  Vec2 position;
};

// What the screen has reported of a finger. Each frame brings the finger's touch, which the game
// sees, up to that.
struct Finger {
  Touch touch;
  std::vector<Report> fresh;  // reports since the last frame, with times relative to the coming one
  bool waits;  // a finger isn't shown until all are gone that had left before it landed
  std::vector<Report> way{};  // reports of the last tenth of a second, the oldest first
  float farthest = 0;         // how far the finger has been from where it landed
  bool shows = false;         // whether any frame has shown the finger

  bool down() const { return end == TouchPhase::Began; }
  TouchPhase end = TouchPhase::Began;  // Ended or Canceled once the finger has left
  double leftAt = 0;  // when the finger left: first relative to the coming frame, then on the clock
};

struct InputState {
  std::vector<Finger> fingers;
  std::vector<Touch> touches;
  bool escapeHeld = false, escapeDown = false;
  bool escapePressed = false;  // the escape key was pressed since the last frame, if only briefly
  bool multiTouch = true;
  std::optional<WheelTurn> nextWheel, wheel;
  std::string nextTyped, typed;
};

InputState& inputState() {
  static InputState state;
  return state;
}

Finger* findDown(int id) {
  auto isIt = [id](const Finger& finger) { return finger.touch.fingerId == id && finger.down(); };
  auto found = std::ranges::find_if(inputState().fingers, isIt);
  return found == inputState().fingers.end() ? nullptr : &*found;
}

int freeId() {
  auto idOf = [](const Finger& finger) { return finger.touch.fingerId; };
  int id = 0;
  while (std::ranges::find(inputState().fingers, id, idOf) != inputState().fingers.end()) ++id;
  return id;
}

void leave(int id, TouchPhase how, double ago = 0) {
  Finger* finger = findDown(id);
  if (!finger) return;
  finger->end = how;
  finger->leftAt = -ago;
  constexpr double before = 1e-6;  // keeps the order in which fingers have left
  for (Finger& other : inputState().fingers) {
    const bool isFresh = !other.down() && other.leftAt <= 0 && &other != finger;
    if (isFresh) other.leftAt = std::min(other.leftAt, finger->leftAt - before);
  }
}

// The speed of fingers

constexpr double meant = 0.1;  // a finger's speed is the mean of so many seconds
// A finger counts as down for at least so many seconds: shorter taps were reported
// without their times.
constexpr double shortest = 0.05;

void followWay(Finger& finger, double now) {
  std::vector<Report>& way = finger.way;
  for (const Report& report : std::exchange(finger.fresh, {})) {
    const double before = way.empty() ? 0 : way.back().time;
    way.push_back({std::max(now + report.time, before), report.position});
    finger.farthest = std::max(finger.farthest, distance(report.position, finger.touch.landedAt));
  }
  if (!finger.down() && finger.leftAt <= 0) finger.leftAt += now;
  // A screen reports nothing of a finger that rests, so its resting place is added here.
  if (finger.down() && now - way.back().time > meant) way.push_back({now, way.back().position});
  while (way.size() > 2 && way[1].time <= way.back().time - meant) way.erase(way.begin());
}

Vec2 placeAt(const std::vector<Report>& way, double time) {
  auto next = std::ranges::lower_bound(way, time, {}, &Report::time);
  if (next == way.begin() || next == way.end())
    return (next == way.end() ? way.back() : *next).position;
  const Report& before = next[-1];
  return lerp(before.position, next->position,
              static_cast<float>((time - before.time) / (next->time - before.time)));
}

// A finger's speed in pixels a second. When its next report is overdue it counts as resting.
Vec2 speedOf(const std::vector<Report>& way, double now) {
  if (way.size() < 2) return {};
  const Report& last = way.back();
  const double usual = std::min(last.time - way[way.size() - 2].time, meant);
  const double end = std::max(last.time, now - usual);
  const double begin = std::max(end - meant, way.front().time);
  return (last.position - placeAt(way, begin)) /
         static_cast<float>(std::max(end - begin, shortest));
}

// How frames show fingers

// Brings a finger's touch up to this frame. A finger that came and went since the last frame lands
// in this one and leaves in the next. When another finger lands in this frame, the touch stays
// where it was at that moment, and leaves in the next frame at the earliest, so that gestures of
// both fingers begin there.
void show(Finger& finger, double now, double otherLands) {
  Touch& touch = finger.touch;
  if (!std::exchange(finger.shows, true)) {
    touch.time = finger.way.front().time;
    return;
  }
  const Report& last = finger.way.back();
  const bool isDown = finger.down() || finger.leftAt > otherLands;
  const bool isAhead = isDown && last.time > otherLands;
  const Vec2 there = isAhead ? placeAt(finger.way, otherLands) : last.position;
  const Vec2 before = std::exchange(touch.position, there);
  touch.movement = touch.position - before;
  touch.phase = finger.end;
  if (isDown) touch.phase = touch.movement == Vec2{} ? TouchPhase::Stationary : TouchPhase::Moved;
  touch.time = isDown ? now : finger.leftAt;
  touch.speed = speedOf(finger.way, touch.time);
  touch.farthestBefore = std::exchange(touch.farthest, finger.farthest);
}

}  // namespace

float Touch::leastDrag() { return device().dpi / 20; }

const std::vector<Touch>& Input::touches() { return inputState().touches; }
std::optional<WheelTurn> Input::wheel() { return inputState().wheel; }
const std::string& Input::typed() { return inputState().typed; }
bool Input::escapeDown() { return inputState().escapeDown; }
bool Input::multiTouch() { return inputState().multiTouch; }
void Input::setMultiTouch(bool on) { inputState().multiTouch = on; }

int Input::press(const Vec2& position, double ago) {
  auto& fingers = inputState().fingers;
  if (!inputState().multiTouch && std::ranges::any_of(fingers, &Finger::down)) return -1;
  Touch touch;
  touch.fingerId = freeId();
  touch.position = touch.landedAt = position;
  fingers.push_back({touch, {{-ago, position}}, !std::ranges::all_of(fingers, &Finger::down)});
  return touch.fingerId;
}

void Input::move(int fingerId, const Vec2& position, double ago) {
  if (Finger* finger = findDown(fingerId)) finger->fresh.push_back({-ago, position});
}

void Input::lift(int fingerId, double ago) { leave(fingerId, TouchPhase::Ended, ago); }
void Input::cancel(int fingerId) { leave(fingerId, TouchPhase::Canceled); }
void Input::cancelAll() {
  for (const Finger& finger : inputState().fingers) cancel(finger.touch.fingerId);
}

void Input::setEscape(bool held) {
  inputState().escapeHeld = held;
  inputState().escapePressed |= held;
}

void Input::type(const std::string& text) { inputState().nextTyped += text; }

void Input::turnWheel(const Vec2& position, const Vec2& steps) {
  Vec2 before = inputState().nextWheel ? inputState().nextWheel->steps : Vec2();
  inputState().nextWheel = {position, before + steps};
}

void Input::beginFrame() {
  InputState& now = inputState();
  now.wheel = std::exchange(now.nextWheel, {});
  now.typed = std::exchange(now.nextTyped, {});
  now.escapeDown = std::exchange(now.escapePressed, false) || now.escapeHeld;

  const double time = Time::realNow();
  double lands = std::numeric_limits<double>::infinity();
  for (Finger& finger : now.fingers) {
    followWay(finger, time);
    // A finger that lands after another one has left is held back until that has been shown, since
    // whoever follows one finger must hear of its end first.
    finger.waits =
        finger.waits && std::any_of(now.fingers.data(), &finger, std::not_fn(&Finger::down));
    if (!finger.waits && !finger.shows) lands = finger.way.front().time;
  }
  now.touches.clear();
  for (Finger& finger : now.fingers) {
    if (finger.waits) continue;
    show(finger, time, lands);
    now.touches.push_back(finger.touch);
  }
  std::erase_if(now.fingers, [](const Finger& finger) {
    return !finger.down() && finger.touch.phase == finger.end;
  });
}

void Input::reset() { inputState() = {}; }

}  // namespace engine
