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

// What `Instance` answers: the singleton for one call. It isn't counted on the main thread, since one
// that ends stays until the frame's callers have returned. Whoever needs it for longer writes
// `Ref<X> x = X::Instance();`.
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
  T* operator->() const& = delete;  // kept in a variable: that must be a Ref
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
  Object* counted_ = nullptr;  // no Ref, since that would keep each asked manager on the stack
};

// Where a class keeps its one object.
template <class T>
struct SingletonPlace {
  Ref<T> object;
  const std::atomic<void*>* replacement = nullptr;  // what Lua has put in place of `Instance`

  // `find` makes the object, and does what the short way can't.
  Current<T> Ask(Ref<T> (*find)()) const {
    if (engine::onMainThread() && object && !replacement->load(std::memory_order_relaxed)) {
      return Current<T>(object.evenIfGone());
    }
    return Current<T>(find());
  }
};

// Defined beside the bodies of the base's methods, so that a source file which instantiates the base
// without them hears what it lacks.
template <class Base>
struct BodiesOf;
template <class Base>
concept HasBodies = requires { sizeof(BodiesOf<Base>); };

}  // namespace client
