#pragma once
#include "client/core/pools/callable_pool.h"

namespace client {

// A pool whose callers name the kind of element that they want. Each keeps to one kind per pool.
class ActorPoolManager : public CallablePool<IPoolElement> {
 public:
  explicit ActorPoolManager(int unUseMax);

  // True when the element is new. Else it is the one that came back last.
  template <class T>
  bool Spwan(Ref<T>& element) {
    return SpwanAs(element);
  }
  // Lets go of an element in use; none when no such id is.
  Ref<IPoolElement> RemoveActor(uint64_t poolId);
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ActorPoolManager, (CallablePool<IPoolElement>), (), (), ())
};

}  // namespace client
