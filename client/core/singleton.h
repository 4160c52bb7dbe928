#pragma once
#include "client/core/object.h"
#include "client/core/singletons.h"

namespace client {

// The one object of a class, made when its `Instance` is first asked for. T derives from it, and
// T's source file includes manager_bodies.h.
template <class T>
class Singleton : public Object {
 public:
  static Current<T> Instance() { return place_.Ask(&FindInstance); }
  BOOST_DESCRIBE_CLASS(Singleton, (Object), (), (), ())

 private:
  static Ref<T> FindInstance();
  static void NeedBodies() {
    static_assert(HasBodies<Singleton>, "include client/core/manager_bodies.h in this source file");
  }

  static SingletonPlace<T> place_;
};

}  // namespace client
