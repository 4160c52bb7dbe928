#pragma once

namespace client {

// Every singleton leaves a function here that drops it, so that the host and the tests can end the
// client's life before the process ends.
class Singletons {
 public:
  static void Remember(void (*forget)());
  // Drops all singletons, the latest first.
  static void ForgetAll();
};

}  // namespace client
