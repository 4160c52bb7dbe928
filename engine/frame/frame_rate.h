#pragma once
#include <cmath>
#include <utility>

#include "engine/math/math.h"

// Steps of movements and growth that keep the same pace at any frame rate.
namespace engine {

// Whatever moves, turns or grows by the frame was tuned at 30 frames a second. This is the length
// of such a frame in seconds.
constexpr float tunedFrame = 1 / 30.f;

// Converts seconds to frames of `tunedFrame`, for whatever is tuned as a step by the frame.
constexpr float tunedFrames(float seconds) { return seconds / tunedFrame; }

// The share of its remaining way that something closes in these seconds, when it closes `share` of
// that in each frame of a thirtieth of a second. So it moves alike at any frame rate.
inline float approach(float share, float seconds) {
  return 1 - std::pow(1 - clamp01(share), tunedFrames(seconds));
}

// How far something glides in these seconds while it slows down. After a second the share `left` of
// its speed remains.
template <class Speed>
Speed coast(Speed& speed, float left, float seconds) {
  const float kept = std::pow(clamp01(left), seconds);  // nothing gets faster by itself
  const float mean = kept == 1 ? 1 : kept > 0 ? (kept - 1) / std::log(kept) : 0;
  return std::exchange(speed, speed * kept) * (mean * seconds);
}

// How late a frame notices something that is due every `period` seconds, after so many seconds have
// passed. The next period begins with this lateness.
inline float lateness(float passed, float period) {
  return period > 0 ? std::fmod(passed, period) : 0;
}

}  // namespace engine
