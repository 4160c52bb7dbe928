/*
 * Builds easing functions from ten "in" curves and three ways to run them, so the "out" and
 * "in-out" variants need no formulas of their own. Easing::Get picks both from the number of the
 * enum value.
 */
#include "client/ui/widgets/carousel/easing.h"

#include <cmath>

namespace client::Vorn::UI {
namespace {

constexpr float pi = 3.14159265f;

// The pieces meet at their borders: at 4/11 the first gives 121 * (16/121) / 16 = 1, the first
// touch of the end.
float OutBounce(float t) {
  if (t < 4 / 11.0f) return 121 * t * t / 16;
  if (t < 8 / 11.0f) return 363 / 40.0f * t * t - 99 / 10.0f * t + 17 / 5.0f;
  if (t < 9 / 10.0f) return 4356 / 361.0f * t * t - 35442 / 1805.0f * t + 16061 / 1805.0f;
  return 54 / 5.0f * t * t - 513 / 25.0f * t + 268 / 25.0f;
}

// The "in" curve of each family, in the order of the enum.
using Curve = float (*)(float t);
constexpr Curve families[] = {
    [](float t) { return t * t * t - t * std::sin(t * pi); },                     // curve InBack
    [](float t) { return 1 - OutBounce(1 - t); },                                 // curve InBounce
    [](float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); },             // curve InCirc
    [](float t) { return t * t * t; },                                            // curve InCubic
    [](float t) { return std::sin(13 * pi / 2 * t) * std::exp2(10 * (t - 1)); },  // curve InElastic
    [](float t) { return t == 0 ? t : std::exp2(10 * (t - 1)); },                 // curve InExpo
    [](float t) { return t * t; },                                                // curve InQuad
    [](float t) { return t * t * t * t; },                                        // curve InQuart
    [](float t) { return t * t * t * t * t; },                                    // curve InQuint
    [](float t) { return std::sin((t - 1) * pi / 2) + 1; },                       // curve InSine
};

float In(Curve curve, float t) { return curve(t); }
// Turns the curve round: InQuad at 0.25 becomes 1 - 0.75 * 0.75 = 0.4375.
float Out(Curve curve, float t) { return 1 - curve(1 - t); }
float InOut(Curve curve, float t) { return t < 0.5f ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2; }

}  // namespace

EasingFunction Easing::Get(Ease type) {
  LUA_STATIC(Easing, Get, type);
  // Linear is 0 in the enum and becomes -1 here, so it gets the straight line.
  int number = static_cast<int>(type) - 1;
  if (number < 0 || number >= 30) return [](float t) { return t; };
  // OutCubic is 14 in the enum, so 13 here: family 3 is InCubic and way 1 is Out.
  constexpr float (*ways[])(Curve, float) = {In, Out, InOut};
  return
      [curve = families[number % 10], way = ways[number / 10]](float t) { return way(curve, t); };
}

}  // namespace client::Vorn::UI
