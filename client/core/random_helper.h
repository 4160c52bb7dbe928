#pragma once

namespace client {

// The engine's shared random numbers, for callers who count from 0.
class RandomHelper {
 public:
  struct Generator {
    static int Next(int end);    // a random integer from 0 to `end` - 1
    static double NextDouble();  // a random number from 0 on and below 1
  };
  static constexpr Generator Random{};
};

}  // namespace client
