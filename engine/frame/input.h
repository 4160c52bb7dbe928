#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };
BOOST_DESCRIBE_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

// What a finger does. The map, lists and buttons all ask here, so that the same hand means the same to each of them,
// however many pictures the phone draws, and however often its screen reports.
struct Touch {
  int fingerId = 0;
  Vec2 position;  // pixels from the lower left corner of the screen
  Vec2 movement;  // since the last frame
  TouchPhase phase = TouchPhase::Began;
  Vec2 landedAt;
  double time = 0;  // on the clock of Time::realNow: now, or when it landed or left in this frame
  Vec2 speed;       // pixels a second: the mean of the last tenth of one
  float farthest = 0, farthestBefore = 0;  // from where it landed, by now and by the last frame

  bool left() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
  // From so many pixels away from where it landed on, until it lifts.
  bool drags(float distance) const { return farthest >= distance; }
  // Its way in this frame. When it begins to drag, that is all since it landed.
  Vec2 dragged(float distance) const {
    return drags(distance) && farthestBefore < distance ? position - landedAt : movement;
  }
  // A finger that taps rolls by a millimetre, which has more pixels on a finer screen.
  static float leastDrag();
};
BOOST_DESCRIBE_STRUCT(Touch, (),
                      (fingerId, position, movement, phase, landedAt, time, speed, farthest,
                       farthestBefore))

// A turn of the mouse wheel, in steps: up and to the right are positive.
struct WheelTurn {
  Vec2 position, steps;
};

// Fingers and keys. What the host or a test reports is seen from the next frame on and then stays
// the same for the whole frame.
class Input {
 public:
  // Oldest finger first. One that left the screen is listed for one more frame, and no other lands in that.
  static const std::vector<Touch>& touches();
  // True in every frame in which the key is held, however briefly. It is also the device's back key.
  static bool escapeDown();
  // In this frame.
  static std::optional<WheelTurn> wheel();
  static const std::string& typed();
  static bool multiTouch();
  // While it is off, a finger put down beside another one does not count.
  static void setMultiTouch(bool on);

  // What a finger did so many seconds before the coming frame, as the phone's events tell. Pressing answers the
  // finger's id, the lowest free one, or -1 when the finger does not count.
  static int press(const Vec2& position, double ago = 0);
  static void move(int fingerId, const Vec2& position, double ago = 0);
  static void lift(int fingerId, double ago = 0);
  // The system took the finger away, for a call or a gesture of its own.
  static void cancel(int fingerId);
  static void cancelAll();
  static void setEscape(bool held);
  static void turnWheel(const Vec2& position, const Vec2& steps);
  // What the keyboard writes: text, "\b" for a character taken back, "\n" for return.
  static void type(const std::string& text);

  // The loop takes over what was reported since the last frame.
  static void beginFrame();
  // As at start-up: no finger, no key, multi-touch on.
  static void reset();
};

}  // namespace engine
