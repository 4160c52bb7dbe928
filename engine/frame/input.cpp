#include "engine/frame/input.h"

#include <algorithm>

#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace engine {

namespace {

// Where a finger was, and when.
struct Report {
  double time;
  Vec2 position;
};

// A finger as last reported; the frame's touches follow it.
struct Finger {
  int id;
  Vec2 landedAt;
  std::vector<Report> fresh;  // since the last frame, with times before the coming one
  std::vector<Report> way{};  // of the last tenth of a second, the oldest first
  Vec2 position = landedAt;
  TouchPhase end = TouchPhase::Began;  // Ended or Canceled once it is gone
  bool listed = false;
  float farthest = 0;        // from where it landed
  double leftAt = 0;         // before the coming frame; then on the clock
  int landed = 0, left = 0;  // which reports these were

  bool down() const { return end == TouchPhase::Began; }
};

struct State {
  int reports = 0;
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

void leave(int id, TouchPhase how, double ago = 0) {
  Finger* finger = findDown(id);
  if (!finger) return;
  finger->end = how;
  finger->leftAt = -ago;
  finger->left = ++state().reports;
}

// Speed

constexpr double meant = 0.1;  // seconds of which a speed is the mean
constexpr double shortest =
    0.05;  // that a finger is down: what takes less was told without its times

void followWay(Finger& finger, double now) {
  std::vector<Report>& way = finger.way;
  for (const Report& report : std::exchange(finger.fresh, {})) {
    way.push_back(
        {std::max(now + report.time, way.empty() ? 0 : way.back().time), report.position});
  }
  if (!finger.down() && finger.leftAt <= 0) finger.leftAt += now;
  // A screen tells nothing of a finger that rests.
  if (finger.down() && now - way.back().time > meant) way.push_back({now, finger.position});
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

// It rests when the next report is overdue.
Vec2 speedOf(const std::vector<Report>& way, double now) {
  if (way.size() < 2) return {};
  const Report& last = way.back();
  const double usual = std::min(last.time - way[way.size() - 2].time, meant);
  const double end = std::max(last.time, now - usual);
  const double begin = std::max(end - meant, way.front().time);
  return (last.position - placeAt(way, begin)) /
         static_cast<float>(std::max(end - begin, shortest));
}

// Frames

Touch next(const Finger& finger, const std::vector<Touch>& before, double now) {
  Touch touch;
  touch.fingerId = finger.id;
  touch.position = touch.landedAt = finger.landedAt;
  touch.time = finger.way.front().time;
  if (!finger.listed) return touch;
  const Touch& last = *std::ranges::find(before, finger.id, &Touch::fingerId);
  touch.position = finger.position;
  touch.movement = finger.position - last.position;
  touch.phase = finger.end;
  if (finger.down()) {
    touch.phase = touch.movement == Vec2{} ? TouchPhase::Stationary : TouchPhase::Moved;
  }
  touch.time = finger.down() ? now : finger.leftAt;
  touch.speed = speedOf(finger.way, touch.time);
  touch.farthest = finger.farthest;
  touch.farthestBefore = last.farthest;
  return touch;
}

}  // namespace

float Touch::leastDrag() { return device().dpi / 20; }

const std::vector<Touch>& Input::touches() { return state().touches; }
std::optional<WheelTurn> Input::wheel() { return state().wheel; }
const std::string& Input::typed() { return state().typed; }
bool Input::escapeDown() { return state().escapeDown; }
bool Input::multiTouch() { return state().multiTouch; }
void Input::setMultiTouch(bool on) { state().multiTouch = on; }

int Input::press(const Vec2& position, double ago) {
  auto& fingers = state().fingers;
  if (!state().multiTouch && std::ranges::any_of(fingers, &Finger::down)) return -1;
  int id = freeId();
  fingers.push_back({id, position, {{-ago, position}}});
  fingers.back().landed = ++state().reports;
  return id;
}

void Input::move(int fingerId, const Vec2& position, double ago) {
  Finger* finger = findDown(fingerId);
  if (!finger) return;
  finger->position = position;
  finger->farthest = std::max(finger->farthest, distance(position, finger->landedAt));
  finger->fresh.push_back({-ago, position});
}

void Input::lift(int fingerId, double ago) { leave(fingerId, TouchPhase::Ended, ago); }
void Input::cancel(int fingerId) { leave(fingerId, TouchPhase::Canceled); }
void Input::cancelAll() {
  for (const Finger& finger : state().fingers) cancel(finger.id);
}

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

  const double time = Time::realNow();
  // Whoever follows one finger hears that it has left before the next one comes.
  auto waits = [&](const Finger& finger) {
    return std::ranges::any_of(now.fingers, [&](const Finger& other) {
      return !other.down() && other.left < finger.landed;
    });
  };
  std::vector<Touch> touches;
  std::vector<int> shown;
  for (Finger& finger : now.fingers) {
    followWay(finger, time);
    if (!finger.listed && waits(finger)) continue;
    touches.push_back(next(finger, now.touches, time));
    shown.push_back(finger.id);
  }
  now.touches = std::move(touches);

  // A finger that came and went within one frame still has its end to show.
  std::erase_if(now.fingers, [](const Finger& finger) { return finger.listed && !finger.down(); });
  for (Finger& finger : now.fingers) {
    finger.listed = std::ranges::find(shown, finger.id) != shown.end();
  }
}

void Input::reset() { state() = {}; }

}  // namespace engine
