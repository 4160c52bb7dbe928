#pragma once
#include "client/core/object.h"
#include "client/core/singletons.h"

namespace client {

// A process-wide manager, made when its `Instance` is first asked for. OnDestroy (reached through
// Dispose, and for modules through End) forgets it, and the next `Instance` is a new one: holders ask
// again instead of keeping it.
template <class T>
class ManagerBase : public Object {
 public:
  static Ref<T> Instance() {
    LUA_STATIC_GET(ManagerBase, Instance);
    if (!handler_) {
      handler_ = New<T>();
      Singletons::Remember([] { handler_ = none; });
    }
    return handler_;
  }
  // For teardown, which must not build a manager anew.
  static Ref<T> InstanceIfAlive() {
    LUA_STATIC(ManagerBase, InstanceIfAlive);
    return handler_;
  }

  virtual void Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }
  virtual void Update() { LUA_METHOD(Update); }
  virtual void LateUpdate(float deltaTime) { LUA_METHOD(LateUpdate, deltaTime); }
  virtual void OnDestroy() {
    LUA_METHOD(OnDestroy);
    Ref<ManagerBase> keep(this);
    Destroy();
    handler_ = none;
  }
  virtual void Destroy() { LUA_METHOD(Destroy); }
  virtual void Dispose() {
    LUA_METHOD(Dispose);
    OnDestroy();
  }
  BOOST_DESCRIBE_CLASS(ManagerBase, (Object), (), (), ())

 private:
  static inline Ref<T> handler_;
};

}  // namespace client
