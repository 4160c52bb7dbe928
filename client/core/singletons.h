#pragma once
#include <atomic>

#include "client/core/object.h"

namespace client {

// Every singleton leaves a function here that drops it, so that the host and the tests can end the
// client's life before the process ends.
class Singletons {
 public:
  static void Remember(void (*forget)());
  // Drops all singletons, the latest first.
  static void ForgetAll();
};

// What `Instance` answers: the singleton for one call. On the main thread it isn't counted as a
// reference, since a singleton that ends stays until the frame's callers have returned. Whoever
// needs it for longer writes `Ref<X> x = X::Instance();`.
template <class T>
class Current {
 public:
  explicit Current(T* object) : object_(object) {}
  explicit Current(Ref<T>&& counted) : object_(counted.get()), counted_(counted.giveAway()) {}
  Current(const Current&) = delete;
  [[gnu::always_inline]] ~Current() {
    if (counted_) [[unlikely]]
      Ref<Object>::take(counted_);
  }

  T* operator->() && { return &*std::move(*this); }
  // Forbids calls through a variable, which has to be a Ref instead.
  T* operator->() const& = delete;
  T& operator*() && {
    if (!object_) [[unlikely]]
      engine::detail::throwNoObject();
    return *object_;
  }
  template <class U>
    requires std::convertible_to<T*, U*>
  operator Ref<U>() const {
    return Ref<T>(object_);
  }
  template <class U>
  friend bool operator==(const Current& a, const Ref<U>& b) {
    return Ref<T>(a) == b;
  }

 private:
  T* object_;
  // The same object as a plain pointer, since a Ref would keep each manager that is asked on the
  // stack.
  Object* counted_ = nullptr;
};

// Where a class keeps its one object.
template <class T>
struct SingletonPlace {
  Ref<T> object;
  // The function that Lua has put in place of `Instance`.
  const std::atomic<void*>* replacement = nullptr;

  // The singleton for one call. `find` makes it when it is missing, and runs what Lua has put in
  // place of `Instance`.
  Current<T> Ask(Ref<T> (*find)()) const {
    if (engine::onMainThread() && object && !replacement->load(std::memory_order_relaxed)) {
      return Current<T>(object.evenIfGone());
    }
    return Current<T>(find());
  }
};

// A source file that instantiates a manager's base without including the bodies of its methods gets
// an error from this type, which is defined beside them.
template <class Base>
struct BodiesOf;
template <class Base>
concept HasBodies = requires { sizeof(BodiesOf<Base>); };

}  // namespace client
