#pragma once
#include "client/core/object.h"
#include "client/core/singletons.h"

namespace client {

// A process-wide manager, made when its `Instance` is first asked for. OnDestroy (reached through
// Dispose, and for modules through End) forgets the manager, and the next `Instance` is a new one:
// so holders ask for it again instead of keeping it.
//
// The methods' bodies stand in manager_bodies.h, for the manager's own source file alone: the
// others compile nothing of them.
template <class T>
class ManagerBase : public Object {
 public:
  static Current<T> Instance() { return place_.Ask(&FindInstance); }
  // The manager if there is one, for teardown, which must not build a manager anew.
  static Ref<T> InstanceIfAlive();

  virtual void Tick(float deltaTime);
  virtual void Update();
  virtual void LateUpdate(float deltaTime);
  virtual void OnDestroy();
  virtual void Destroy();
  virtual void Dispose();
  BOOST_DESCRIBE_CLASS(ManagerBase, (Object), (), (), ())

 private:
  static Ref<T> FindInstance();
  static void NeedBodies() {
    static_assert(HasBodies<ManagerBase>,
                  "include client/core/manager_bodies.h in this source file");
  }

  static SingletonPlace<T> place_;
};

}  // namespace client
