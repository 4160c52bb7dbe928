/*
 * Computes shader inputs for colour grading from volume settings, without keeping any state.
 * Colours that act as tints pass through linear light before brightness is added, while split
 * toning hands its colours on unconverted.
 */
#include "engine/pipeline/grading.h"

#include <algorithm>

namespace engine {
namespace {

// Converts a colour of the CIE chart to what the eye's receptors of long, middle and
// short waves see.
Vec3 eyeWaves(float x, float y) {
  float red = x / y, blue = (1 - x - y) / y;  // the amounts of red and blue for a green of 1
  return {0.7328f * red + 0.4296f - 0.1624f * blue, -0.7036f * red + 1.6975f + 0.0061f * blue,
          0.0030f * red + 0.0136f + 0.9834f * blue};
}

Vec3 linear(const Vec4& color) {
  Color result = toLinear({color.x, color.y, color.z, 1});
  return {result.r, result.g, result.b};
}

// The tint of a colour alone, without its brightness.
Vec3 tint(const Vec4& color, float strength) {
  // Subtracting the weighted brightness makes any grey come out as practically zero, since the
  // weights add up to 1. Only the deviation from grey remains.
  Vec3 result = linear(color) * strength;
  return result - Vec3::one * dot(result, {0.2126729f, 0.7151522f, 0.0721750f});
}

Vec4 withBrightness(const Vec3& color, float brightness) {
  return {color.x + brightness, color.y + brightness, color.z + brightness, 0};
}

}  // namespace

Vec3 balanceFactors(const WhiteBalance& balance) {
  constexpr Vec3 daylight{0.949237f, 1.03542f, 1.08728f};
  // With both settings at 0, x is 0.31271 and the curve gives about 0.329, the white of daylight,
  // so all factors are about 1. A temperature of 65 lowers x by 0.05, while -65 raises it by 0.1.
  // The assumed white then turns bluer or redder, and dividing by it shifts the picture the
  // opposite way.
  float warmth = balance.temperature.value / 65, green = balance.tint.value / 65;
  float x = 0.31271f - warmth * (warmth < 0 ? 0.1f : 0.05f);
  float onDaylightCurve = 2.87f * x - 3 * x * x - 0.27509507f;
  Vec3 white = eyeWaves(x, onDaylightCurve + green * 0.05f);
  return {daylight.x / white.x, daylight.y / white.y, daylight.z / white.z};
}

std::array<Vec4, 3> gradingColors(const LiftGammaGain& settings) {
  const Vec4 &lift = settings.lift.value, &gamma = settings.gamma.value;
  const Vec4& gain = settings.gain.value;
  Vec4 power = withBrightness(tint(gamma, 0.8f), gamma.w + 1);
  // The floor prevents division by zero and limits the result to 1000. A white gamma colour with w
  // of 1 gives a power of 2, and so 0.5.
  auto inverted = [](float x) { return 1 / std::max(x, 0.001f); };
  return {withBrightness(tint(lift, 0.15f), lift.w),
          Vec4{inverted(power.x), inverted(power.y), inverted(power.z), 0},
          withBrightness(tint(gain, 0.8f), gain.w + 1)};
}

std::array<Vec4, 3> gradingColors(const ShadowsMidtonesHighlights& settings) {
  auto prepared = [](const Vec4& color) {
    // Raising counts four times as much as lowering: for white, a w of 0.25 gives 2, and -0.25
    // gives 0.75. Negative results are cut to 0 below.
    Vec4 result = withBrightness(linear(color), color.w * (color.w < 0 ? 1 : 4));
    return Vec4{std::max(result.x, 0.f), std::max(result.y, 0.f), std::max(result.z, 0.f), 0};
  };
  return {prepared(settings.shadows.value), prepared(settings.midtones.value),
          prepared(settings.highlights.value)};
}

std::array<Vec4, 2> gradingColors(const SplitToning& settings) {
  const Color &shadows = settings.shadows.value, &highlights = settings.highlights.value;
  return {Vec4{shadows.r, shadows.g, shadows.b, settings.balance.value / 100},
          Vec4{highlights.r, highlights.g, highlights.b, 0}};
}

}  // namespace engine
