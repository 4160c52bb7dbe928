#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/pools/actor_pool_manager.h"

namespace client {

// One pool of actors for each key, made when the key is first used.
template <class K>
class ActorPoolKeyManager : public Object {
 public:
  // The number of idle elements that each pool keeps, before the device's capacity factor.
  explicit ActorPoolKeyManager(int keyPoolMaxUnUsed) : keyPoolMaxUnUsedLength_(keyPoolMaxUnUsed) {
    LUA_CONSTRUCTOR(ActorPoolKeyManager, keyPoolMaxUnUsed);
  }

  template <class T>
  bool Spwan(const K& key, Ref<T>& element) {
    return PoolOf(key)->Spwan(element);
  }
  // Hands an element back to the pool of its key. Without such a pool nothing happens.
  void Close(const K& key, const Ref<IPoolElement>& element) {
    LUA_METHOD(Close, key, element);
    if (auto* pool = poolDic_.find(key)) Ref(*pool)->Close(element);
  }
  // Moves an element in use to the pool of another key, which gives it a new id.
  void MoveActorPool(const K& oldKey, const Ref<IPoolElement>& element, const K& newKey) {
    LUA_METHOD(MoveActorPool, oldKey, element, newKey);
    auto* found = poolDic_.find(oldKey);
    if (oldKey == newKey || !found) return;
    Ref<ActorPoolManager> from = *found, to = PoolOf(newKey);
    if (!from->IsUsing(element)) return;
    from->RemoveActor(element->PoolId);
    to->CacheInstance(element);
  }

  void CheckDeadLineElement(float time) {
    LUA_METHOD(CheckDeadLineElement, time);
    for (auto& [key, pool] : poolDic_) pool->CheckDeadLineElement(time);
  }
  void CloseAllUnused() {
    LUA_METHOD(CloseAllUnused);
    for (auto& [key, pool] : poolDic_) pool->CloseAllUnused();
  }
  void Tick(float deltaTime) {
    LUA_METHOD(Tick, deltaTime);
    for (auto& [key, pool] : poolDic_) pool->Tick(deltaTime);
  }
  void Destroy() {
    LUA_METHOD(Destroy);
    for (auto& [key, pool] : poolDic_) pool->Destroy();
    poolDic_.clear();
  }
  void Dispose() {
    LUA_METHOD(Dispose);
    Destroy();
  }
  BOOST_DESCRIBE_CLASS(ActorPoolKeyManager, (Object), (), (), ())

 private:
  Ref<ActorPoolManager> PoolOf(const K& key) {
    LUA_METHOD(PoolOf, key);
    Ref<ActorPoolManager>& pool = poolDic_[key];
    if (!pool) pool = New<ActorPoolManager>(keyPoolMaxUnUsedLength_);
    return pool;
  }

  OrderedMap<K, Ref<ActorPoolManager>> poolDic_;
  int keyPoolMaxUnUsedLength_ = 50;
};

}  // namespace client
