#include "engine/math/random.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <random>

namespace engine {

// The generator is SplitMix64.
uint64_t RandomStream::next() {
  uint64_t x = state_ += 0x9E3779B97F4A7C15u;
  x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9u;
  x = (x ^ (x >> 27)) * 0x94D049BB133111EBu;
  return x ^ (x >> 31);
}

int RandomStream::range(int a, int b) {
  if (b <= a) return a;
  uint64_t count = static_cast<uint64_t>(int64_t{b} - a);
  return static_cast<int>(a + static_cast<int64_t>((next() >> 32) * count >> 32));
}

float RandomStream::range(float a, float b) {
  // Rounding may lead past the end of the range.
  return std::clamp(lerp(a, b, value()), std::min(a, b), std::max(a, b));
}

float RandomStream::value() {
  // The number has 24 random bits: as many as a float holds.
  return static_cast<float>(next() >> 40) / 0xFFFFFF;
}

Vec3 RandomStream::insideUnitSphere() {
  float reach = std::cbrt(value());  // a line of its own, so that every compiler draws it first
  return direction() * reach;
}

// Slices of a sphere that are equally high have equal surface. So an even height and an even angle
// give even directions.
Vec3 RandomStream::direction() {
  float height = range(-1.f, 1.f);
  float turn = range(0.f, 360.f) * degreesToRadians;
  float radius = std::sqrt(1 - height * height);
  return {radius * std::cos(turn), height, radius * std::sin(turn)};
}

RandomStream& Random::shared() {
  static RandomStream stream(std::random_device{}());
  return stream;
}

std::string newGuid() {
  std::random_device system;
  uint32_t a = system(), b = system(), c = system(), d = system();
  b = (b & 0xFFFF0FFF) | 0x4000;      // marks the identifier as version 4: random
  c = (c & 0x3FFFFFFF) | 0x80000000;  // marks the identifier as variant 1
  char text[37];
  std::snprintf(text, sizeof text, "%08x-%04x-%04x-%04x-%04x%08x", a, b >> 16, b & 0xFFFF, c >> 16,
                c & 0xFFFF, d);
  return text;
}

}  // namespace engine
