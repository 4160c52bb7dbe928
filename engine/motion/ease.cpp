#include "engine/motion/ease.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

// Each curve in its "In" form, which is slow at first. The other forms are made of it.

float sine(float t) { return 1 - std::cos(t * pi / 2); }
float quad(float t) { return t * t; }
float cubic(float t) { return t * t * t; }
float quart(float t) { return t * t * t * t; }
float quint(float t) { return t * t * t * t * t; }
float expo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float circ(float t) { return 1 - std::sqrt(1 - t * t); }

float elastic(float t) {
  if (t <= 0 || t >= 1) return t;
  constexpr float period = 0.3f;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}

float back(float t) {
  constexpr float overshoot = 1.70158f;
  return t * t * ((overshoot + 1) * t - overshoot);
}

// The curve of a ball that falls onto the end and bounces, seen backwards.
float bounce(float t) {
  constexpr float fall = 1 / 2.75f;  // the time of the ball's first fall
  float rest = 1 - t;
  for (auto [begin, middle, low] : {std::array{-fall, 0.0f, 0.0f},
                                    {fall, 1.5f * fall, 0.75f},
                                    {2 * fall, 2.25f * fall, 0.9375f},
                                    {2.5f * fall, 2.625f * fall, 0.984375f}}) {
    float end = 2 * middle - begin;
    if (rest > end) continue;
    float away = (rest - middle) / fall;
    return 1 - (away * away + low);
  }
  return 0;
}

float flash(float t) {
  constexpr int times = 2;
  float phase = std::fmod(t * times, 1.0f);
  return t >= 1 ? 0 : 1 - std::abs(2 * phase - 1);
}

using Easing = float (*)(float);
constexpr Easing curves[] = {sine, quad, cubic, quart, quint, expo, circ, elastic, back, bounce};

}  // namespace

float eased(Ease ease, float share) {
  if (ease == Ease::Default) ease = Ease::OutQuad;
  if (ease == Ease::Linear) return share;
  switch (ease) {
    case Ease::Flash: return flash(share);
    case Ease::InFlash: return flash(share) * share;
    case Ease::OutFlash: return flash(share) * (1 - share);
    case Ease::InOutFlash: return flash(share) * (1 - std::abs(2 * share - 1));
    default: break;
  }
  int place = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
  // Unknown numbers ease like the default.
  if (place < 0 || place / 3 >= std::ssize(curves)) return eased(Ease::Default, share);
  Easing in = curves[place / 3];
  switch (place % 3) {
    case 0: return in(share);
    case 1: return 1 - in(1 - share);
    default: return share < 0.5f ? in(2 * share) / 2 : 1 - in(2 - 2 * share) / 2;
  }
}

}  // namespace engine
