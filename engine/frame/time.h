#pragma once
#include <cstdint>

namespace engine {

// The engine's clocks. Any thread may read them. Spans in game time follow the time scale; long
// spans are better measured with `realNow`, which keeps its fine steps.
class Time {
 public:
  // Game time in seconds, and the seconds of it that this frame lasts.
  static float now();
  static float delta();
  // Game time and the length of this frame as they would be without the time scale.
  static float unscaledNow();
  static float unscaledDelta();
  // Game time since the last scene load that replaced the others.
  static float levelNow();
  static float fixedDelta() { return 0.02f; }
  // The number of the present frame, counted from 1.
  static int frame();

  // Real time since start-up, read afresh at every call.
  static double realNow();
  // The clock for waits on the outside, such as for a server. It is the real time even when
  // `Loop::run` hurries through frames of a given length.
  static double outsideNow();
  // The device's calendar: seconds since 1970. When time is moved by hand, it goes on from
  // `setCalendar` with real time.
  static int64_t calendarNow();
  static void setCalendar(int64_t seconds);

  static float scale();
  // The time scale is 0 or more; it counts from the next frame on.
  static void setScale(float scale);

  // When time is moved by hand, real time passes only with frames and with `advanceReal`.
  static void setByHand(bool byHand);
  static void advanceReal(double seconds);

 private:
  friend class Loop;
  friend class Scenes;

  static void setHurried(bool hurried);
  static void beginFrame(double seconds);
  static double gameSeconds();
  static void restartLevel();
  static void reset();
};

}  // namespace engine
