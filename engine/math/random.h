#pragma once
#include <cstdint>
#include <string>

#include "engine/math/math.h"

namespace engine {

// A row of random numbers that depends on its start value alone. Workers make a row of their own.
class RandomStream {
 public:
  explicit RandomStream(uint64_t start) : state_(start) {}

  // A random int from a to b, a included, b excluded; a when b is not above a.
  int range(int a, int b);
  // A random float from a to b, both ends included.
  float range(float a, float b);
  // A random float from 0 to 1, both included.
  float value();
  Vec3 insideUnitSphere();
  // A random direction, of length 1.
  Vec3 direction();

 private:
  uint64_t next();

  uint64_t state_;
};

// The generator that everybody on the main thread shares.
class Random {
 public:
  // Sets the start value, which changes every later random number.
  static void restart(uint64_t start) { shared() = RandomStream(start); }

  static int range(int a, int b) { return shared().range(a, b); }
  static float range(float a, float b) { return shared().range(a, b); }
  static float value() { return shared().value(); }
  static Vec3 insideUnitSphere() { return shared().insideUnitSphere(); }
  static Vec3 direction() { return shared().direction(); }

 private:
  static RandomStream& shared();
};

// A new random identifier: 32 lower-case hexadecimal digits in groups of 8-4-4-4-12. It comes from
// the system, not from the generators above. Any thread.
std::string newGuid();

}  // namespace engine
