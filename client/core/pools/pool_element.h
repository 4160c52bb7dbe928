#pragma once
#include "client/core/object.h"

namespace client {

// Base of everything that pools recycle. Callers take elements with `Spwan` and hand them back with
// `Close`; only the pool destroys them.
class IPoolElement : public Object {
 public:
  static constexpr float NeverExpires = -1;

  // Releases for good what the element holds.
  virtual void Destroy() = 0;

  uint64_t PoolId = 0;   // the id that its pool gave the element, kept when it is reused
  bool IsInUse = false;  // the pool has handed the element out
  // Counts the element's lives: a new one begins when its pool takes it back, or when it says so.
  int16_t Life = 0;
  float DeadLine = 0;  // game time at which the element was last handed back, or `NeverExpires`
  BOOST_DESCRIBE_CLASS(IPoolElement, (Object), (PoolId, IsInUse, Life, DeadLine), (), ())

 private:
  template <class T>
  friend class CallablePool;
  size_t usingPlace_ = 0;  // the element's place in its pool's list of those in use
};

LUA_DESCRIBED(IPoolElement);

}  // namespace client
