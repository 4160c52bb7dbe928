/*
 * Adds to the general pool a removal by id, which goes through `RemoveInstance`, and a tick that
 * changes no element.
 */
#include "client/core/pools/actor_pool_manager.h"

namespace client {

ActorPoolManager::ActorPoolManager(int unUseMax) : CallablePool(unUseMax) {
  LUA_CONSTRUCTOR(ActorPoolManager, unUseMax);
}

Ref<IPoolElement> ActorPoolManager::RemoveActor(uint64_t poolId) {
  LUA_METHOD(RemoveActor, poolId);
  return RemoveInstance(poolId);
}

void ActorPoolManager::Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }

}  // namespace client

// Compiles the members of this pool's template in this source file.
template class client::CallablePool<client::IPoolElement>;
