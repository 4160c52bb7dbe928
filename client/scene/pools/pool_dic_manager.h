#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/scene/pools/pool_manager.h"

namespace client {

// Recycles scene actors in one list for each key.
template <class K>
class PoolDicManager : public Object {
 public:
  // Gets an actor from the list of a key. True when the actor is new.
  template <class T>
  bool Spwan(int id, const K& key, Ref<T>& actor) {
    Ref<PoolManager<Actor>>& list = pool_[key];
    if (!list) list = New<PoolManager<Actor>>();
    return Ref(list)->SpwanAs(id, actor);
  }
  void Close(const K& key, const Ref<Actor>& actor) {
    LUA_METHOD(Close, key, actor);
    if (auto* list = pool_.find(key)) (*list)->Close(actor);
  }

  int GetPoolCount(const K& key) const {
    LUA_METHOD(GetPoolCount, key);
    auto* list = pool_.find(key);
    return list ? (*list)->GetPoolCount() : 0;
  }
  template <class T>
  Ref<T> GetElement(const K& key, int index) const {
    auto* list = pool_.find(key);
    return list ? refCast<T>((*list)->GetElement(index)) : none;
  }

  void Destroy() {
    LUA_METHOD(Destroy);
    for (auto& [key, list] : pool_) list->Destroy();
    pool_.clear();
  }
  void Dispose() {
    LUA_METHOD(Dispose);
    Destroy();
  }
  BOOST_DESCRIBE_CLASS(PoolDicManager, (Object), (), (), ())

 private:
  OrderedMap<K, Ref<PoolManager<Actor>>> pool_;
};

}  // namespace client
