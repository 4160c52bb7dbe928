#pragma once
#include <cstdint>

namespace engine {

// The clocks. Any thread may read them. Spans in game time follow the time scale; long spans are
// better measured with `realNow`, which keeps its fine steps.
class Time {
 public:
  // Game time in seconds, and the length of this frame.
  static float now();
  static float delta();
  // The same without the time scale.
  static float unscaledNow();
  static float unscaledDelta();
  // Game time since the last scene load that replaced the others.
  static float levelNow();
  static float fixedDelta() { return 0.02f; }
  // Counts from 1.
  static int frame();

  // Real time since start-up, read afresh at every call.
  static double realNow();
  // The same for what is waited for outside, such as a server: frames of a given length in `Loop::run`
  // don't hurry it.
  static double outsideNow();
  // The device's calendar: seconds since 1970. By hand it goes on from `setCalendar` with real time.
  static int64_t calendarNow();
  static void setCalendar(int64_t seconds);

  static float scale();
  static void setScale(float scale);  // 0 and above, counts from the next frame on

  // By hand, real time moves only with frames and with `advanceReal`.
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
