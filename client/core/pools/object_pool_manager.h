#pragma once
#include "client/core/pools/callable_pool.h"

namespace client {

// A pool that makes its own elements.
template <class T>
class ObjectPoolManager : public CallablePool<T> {
 public:
  explicit ObjectPoolManager(int unUseMax) : CallablePool<T>(unUseMax) {
    LUA_CONSTRUCTOR(ObjectPoolManager, unUseMax);
  }

  // Hands out the element that came back last, with all its state, or a new one. True when it is
  // new.
  bool Spwan(Out<Ref<T>> element) {
    LUA_METHOD(Spwan, element);
    return this->SpwanAs(*element);
  }
  // Hands out an idle element, but makes no new one.
  bool TryOutInstance(Out<Ref<T>> element) {
    LUA_METHOD(TryOutInstance, element);
    *element = none;
    return this->HasIdle() && !this->SpwanAs(*element);
  }
  BOOST_DESCRIBE_CLASS(ObjectPoolManager, (CallablePool<T>), (), (), ())
};

}  // namespace client
