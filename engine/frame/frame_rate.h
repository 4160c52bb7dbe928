#pragma once
#include <cmath>
#include <utility>

#include "engine/math/math.h"

// What keeps its pace at any frame rate.
namespace engine {

// Whatever moves, turns or grows by the frame is tuned at 30 frames a second.
constexpr float tunedFrame = 1 / 30.f;  // seconds

// So many of those frames pass in these seconds: for steps, and for gains of a speed.
constexpr float tunedFrames(float seconds) { return seconds / tunedFrame; }

// The share of its way that something closes in these seconds, when it closes `share` of what is left in each of
// those frames.
inline float approach(float share, float seconds) {
  return 1 - std::pow(1 - clamp01(share), tunedFrames(seconds));
}

// The way of what glides on while it slows down, so that this share of its speed is left after a second.
template <class Speed>
Speed coast(Speed& speed, float left, float seconds) {
  const float kept = std::pow(left, seconds);
  const float mean = kept == 1 ? 1 : kept > 0 ? (kept - 1) / std::log(kept) : 0;
  return std::exchange(speed, speed * kept) * (mean * seconds);
}

// How late a frame is for what comes every `period` seconds, when so many have passed. The next period begins
// with it.
inline float lateness(float passed, float period) {
  return period > 0 ? std::fmod(passed, period) : 0;
}

}  // namespace engine
