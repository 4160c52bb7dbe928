#pragma once
#include <algorithm>
#include <vector>

#include "client/scene/actor.h"

namespace client {

// Recycles scene actors in one list: those in use stand towards the front, idle ones at the end.
template <class T>
class PoolManager : public Object, public ITickAble {
 public:
  // Gets an actor. True when it is new.
  bool Spwan(int id, Out<Ref<T>> actor) {
    LUA_METHOD(Spwan, id, actor);
    return SpwanAs(id, *actor);
  }
  template <class E>
  bool SpwanAs(int id, Ref<E>& actor) {
    actor = pool_.empty() || pool_.back()->IsInUse ? none : refCast<E>(pool_.back());
    bool isNew = !actor;
    if (isNew) {
      actor = New<E>();
      pool_.push_back(actor);
    } else {
      std::rotate(pool_.begin(), pool_.end() - 1, pool_.end());
    }
    actor->IsInUse = true;
    actor->ID(id);
    return isNew;
  }
  void Close(const Ref<T>& actor) {
    LUA_METHOD(Close, actor);
    auto found = std::find(pool_.begin(), pool_.end(), actor);
    if (found == pool_.end()) return;
    (*found)->IsInUse = false;
    ++(*found)->Life;
    std::rotate(found, found + 1, pool_.end());
  }
  // Marks all actors as idle, and leaves their order as it is.
  void CloseAll() {
    LUA_METHOD(CloseAll);
    for (const Ref<T>& actor : pool_) actor->IsInUse = false;
  }

  // Calls the actors up to the first idle one.
  void Tick(float deltaTime) override {
    LUA_METHOD(Tick, deltaTime);
    for (const Ref<T>& actor : std::vector(pool_)) {  // actors may come and go meanwhile
      if (!actor->IsInUse) return;
      actor->Tick(deltaTime);
    }
  }

  // These count actors whether they are in use or not.
  int GetPoolCount() const {
    LUA_METHOD(GetPoolCount);
    return static_cast<int>(pool_.size());
  }
  Ref<T> GetElement(int index) const {
    LUA_METHOD(GetElement, index);
    return index >= 0 && index < GetPoolCount() ? pool_[index] : none;
  }
  Ref<T> GetPoolElement() const {
    LUA_METHOD(GetPoolElement);
    return GetElement(GetPoolCount() - 1);
  }

  void Destroy() {
    LUA_METHOD(Destroy);
    std::vector<Ref<T>> actors = std::exchange(pool_, {});
    for (size_t i = actors.size(); i-- > 0;) {
      engine::guarded("PoolManager", [&] { actors[i]->Destroy(); });
    }
  }
  void Dispose() {
    LUA_METHOD(Dispose);
    Destroy();
  }
  BOOST_DESCRIBE_CLASS(PoolManager, (Object, ITickAble), (), (), ())

 private:
  std::vector<Ref<T>> pool_;
};

}  // namespace client
