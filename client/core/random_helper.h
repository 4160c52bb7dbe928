#pragma once

namespace client {

// The shared generator of the engine, for those who count from 0.
class RandomHelper {
 public:
  struct Generator {
    static int Next(int end);    // from 0, end excluded
    static double NextDouble();  // from 0, 1 excluded
  };
  static constexpr Generator Random{};
};

}  // namespace client
