#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/pools/actor_pool_manager.h"

namespace client {

// One pool of actors for each key, made when the key is first used.
template <class K>
class ActorPoolKeyManager : public Object {
 public:
  // The idle limit of each pool, before the capacity factor.
  explicit ActorPoolKeyManager(int keyPoolMaxUnUsed) : _keyPoolMaxUnUsedLength(keyPoolMaxUnUsed) {
    LUA_CONSTRUCTOR(ActorPoolKeyManager, keyPoolMaxUnUsed);
  }

  template <class T>
  bool Spwan(const K& key, Ref<T>& element) {
    return PoolOf(key)->Spwan(element);
  }
  // An element of a key that has no pool is left alone.
  void Close(const K& key, const Ref<IPoolElement>& element) {
    LUA_METHOD(Close, key, element);
    if (auto* pool = _poolDic.find(key)) Ref(*pool)->Close(element);
  }
  // Moves an element in use to another key. It gets an id of its new pool.
  void MoveActorPool(const K& oldKey, const Ref<IPoolElement>& element, const K& newKey) {
    LUA_METHOD(MoveActorPool, oldKey, element, newKey);
    auto* found = _poolDic.find(oldKey);
    if (oldKey == newKey || !found) return;
    Ref<ActorPoolManager> from = *found, to = PoolOf(newKey);
    if (!from->IsUsing(element)) return;
    from->RemoveActor(element->PoolId);
    to->CacheInstance(element);
  }

  void CheckDeadLineElement(float time) {
    LUA_METHOD(CheckDeadLineElement, time);
    for (auto& [key, pool] : _poolDic) pool->CheckDeadLineElement(time);
  }
  void CloseAllUnused() {
    LUA_METHOD(CloseAllUnused);
    for (auto& [key, pool] : _poolDic) pool->CloseAllUnused();
  }
  void Tick(float deltaTime) {
    LUA_METHOD(Tick, deltaTime);
    for (auto& [key, pool] : _poolDic) pool->Tick(deltaTime);
  }
  void Destroy() {
    LUA_METHOD(Destroy);
    for (auto& [key, pool] : _poolDic) pool->Destroy();
    _poolDic.clear();
  }
  void Dispose() {
    LUA_METHOD(Dispose);
    Destroy();
  }
  BOOST_DESCRIBE_CLASS(ActorPoolKeyManager, (Object), (), (), ())

 private:
  Ref<ActorPoolManager> PoolOf(const K& key) {
    LUA_METHOD(PoolOf, key);
    Ref<ActorPoolManager>& pool = _poolDic[key];
    if (!pool) pool = New<ActorPoolManager>(_keyPoolMaxUnUsedLength);
    return pool;
  }

  OrderedMap<K, Ref<ActorPoolManager>> _poolDic;
  int _keyPoolMaxUnUsedLength = 50;
};

}  // namespace client
