#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };
BOOST_DESCRIBE_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

// What a finger does on the screen. The map, lists and buttons all ask here, so that the same hand
// means the same to each of them, however many pictures the phone draws, and however often its
// screen reports.
struct Touch {
  int fingerId = 0;
  Vec2 position;  // the finger's place in pixels from the screen's lower left corner
  Vec2 movement;  // how far the finger has moved since the last frame
  TouchPhase phase = TouchPhase::Began;
  Vec2 landedAt;
  // The moment, on the clock of Time::realNow, at which the finger is seen, has landed or has left.
  double time = 0;
  Vec2 speed;  // the finger's speed in pixels a second, as the mean of the last tenth of a second
  // The farthest that the finger has been from where it landed, by now and by the last frame.
  float farthest = 0, farthestBefore = 0;

  bool left() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
  // Whether a finger drags: it has been so many pixels away from where it landed, and
  // hasn't lifted since.
  bool drags(float distance) const { return farthest >= distance; }
  // How far a dragging finger has moved in this frame. When it begins to drag, that is all
  // since it landed.
  Vec2 dragged(float distance) const {
    return drags(distance) && farthestBefore < distance ? position - landedAt : movement;
  }
  // How many pixels a finger has to move before it drags. One that only taps rolls by a millimetre,
  // which has more pixels on a finer screen.
  static float leastDrag();
};
BOOST_DESCRIBE_STRUCT(Touch, (),
                      (fingerId, position, movement, phase, landedAt, time, speed, farthest,
                       farthestBefore))

// A turn of the mouse wheel, in steps: up and to the right are positive.
struct WheelTurn {
  Vec2 position, steps;
};

// What fingers and keys do. Whatever the host or a test reports is seen from the next frame on and
// then stays the same for the whole frame.
class Input {
 public:
  // All fingers on the screen, the oldest first. One that has left is listed for one more frame,
  // and no other finger lands in that frame.
  static const std::vector<Touch>& touches();
  // True in every frame in which the escape key is held, however briefly. The device's back key
  // counts as escape.
  static bool escapeDown();
  // What the mouse wheel and the keyboard did in this frame.
  static std::optional<WheelTurn> wheel();
  static const std::string& typed();
  static bool multiTouch();
  // Without multi-touch, a finger put down beside another one does not count.
  static void setMultiTouch(bool on);

  // For hosts: reports what a finger did so many seconds before the coming frame. Pressing answers
  // the finger's id, the lowest free one, or -1 when the finger does not count.
  static int press(const Vec2& position, double ago = 0);
  static void move(int fingerId, const Vec2& position, double ago = 0);
  static void lift(int fingerId, double ago = 0);
  // For hosts: the system took the finger away, for a call or a gesture of its own.
  static void cancel(int fingerId);
  static void cancelAll();
  static void setEscape(bool held);
  static void turnWheel(const Vec2& position, const Vec2& steps);
  // For hosts: what the keyboard writes, with "\b" for a character taken back and "\n" for return.
  static void type(const std::string& text);

  // The frame loop calls this to make what was reported since the last frame visible to the game.
  static void beginFrame();
  // Forgets all input, as at start-up: no finger, no key, multi-touch on.
  static void reset();
};

}  // namespace engine
