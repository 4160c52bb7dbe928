#pragma once
#include "client/core/pools/callable_pool.h"

namespace client {

// A pool whose callers name the kind of element that they want. All callers of one pool name the
// same kind.
class ActorPoolManager : public CallablePool<IPoolElement> {
 public:
  explicit ActorPoolManager(int unUseMax);

  // Hands out the element that came back last, or a new one. True when it is new.
  template <class T>
  bool Spwan(Ref<T>& element) {
    return SpwanAs(element);
  }
  // Forgets an element in use and answers it; none when no element has this id.
  Ref<IPoolElement> RemoveActor(uint64_t poolId);
  void Tick(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ActorPoolManager, (CallablePool<IPoolElement>), (), (), ())
};

}  // namespace client
