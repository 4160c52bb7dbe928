#pragma once

namespace client {

// A shared generator for what need not repeat: it starts anew with each run.
class RandomHelper {
 public:
  struct Generator {
    static int Next(int end);    // from 0, end excluded
    static double NextDouble();  // from 0, 1 excluded
  };
  static constexpr Generator Random{};
};

}  // namespace client
