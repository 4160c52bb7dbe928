#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };
BOOST_DESCRIBE_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

struct Touch {
  int fingerId = 0;
  Vec2 position;  // pixels from the lower left corner of the screen
  Vec2 movement;  // since the last frame
  TouchPhase phase = TouchPhase::Began;
};
BOOST_DESCRIBE_STRUCT(Touch, (), (fingerId, position, movement, phase))

// A turn of the mouse wheel, in steps: up and to the right are positive.
struct WheelTurn {
  Vec2 position, steps;
};

// Fingers and keys. What the host or a test reports is seen from the next frame on and then stays
// the same for the whole frame.
class Input {
 public:
  // Oldest finger first. One that left the screen is listed for one more frame.
  static const std::vector<Touch>& touches();
  // True in every frame in which the key is held, however briefly. It is also the device's back key.
  static bool escapeDown();
  // In this frame.
  static std::optional<WheelTurn> wheel();
  static const std::string& typed();
  static bool multiTouch();
  // While it is off, a finger put down beside another one does not count.
  static void setMultiTouch(bool on);

  // Answers the finger's id, the lowest free one, or -1 when the finger does not count.
  static int press(const Vec2& position);
  static void move(int fingerId, const Vec2& position);
  static void lift(int fingerId);
  // The system took the finger away, for a call or a gesture of its own.
  static void cancel(int fingerId);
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
