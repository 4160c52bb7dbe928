#pragma once
#include "client/core/object.h"

namespace client {

// Base of everything that pools recycle. Callers take elements with `Spwan` and hand them back with
// `Close`; only the pool destroys them.
class IPoolElement : public Object {
 public:
  static constexpr float NeverExpires = -1;

  // Releases what it holds for good.
  virtual void Destroy() = 0;

  uint64_t PoolId = 0;   // given by its pool, and kept when it is reused
  bool IsInUse = false;  // handed out
  int16_t Life = 0;      // the next one begins when its pool gets it back, or when it says so
  float DeadLine = 0;    // game time of the latest hand-back, or NeverExpires
  BOOST_DESCRIBE_CLASS(IPoolElement, (Object), (PoolId, IsInUse, Life, DeadLine), (), ())

 private:
  template <class T>
  friend class CallablePool;
  size_t usingPlace_ = 0;  // in its pool's list of elements in use
};

LUA_DESCRIBED(IPoolElement);

}  // namespace client
