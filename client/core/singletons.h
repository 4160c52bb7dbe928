#pragma once
#include "engine/object.h"

namespace client {

// Every singleton leaves a function here that drops it, so that the host and the tests can end the
// client's life before the process ends.
class Singletons {
 public:
  static void Remember(void (*forget)());
  // Drops all singletons, the latest first.
  static void ForgetAll();

  // The one object of a class that is no manager, made when it is first asked for.
  template <class T>
  static engine::Ref<T> Only() {
    static engine::Ref<T> one;
    if (!one) {
      one = engine::New<T>();
      Remember([] { one = engine::none; });
    }
    return one;
  }
};

}  // namespace client
