#pragma once
#include "client/core/object.h"
#include "client/core/singletons.h"

namespace client {

// The one object of a class, made when its `Instance` is first asked for. T derives from it.
template <class T>
class Singleton : public Object {
 public:
  static Ref<T> Instance() {
    LUA_STATIC_GET(Singleton, Instance);
    if (!instance_) {
      instance_ = New<T>();
      Singletons::Remember([] { instance_ = none; });
    }
    return instance_;
  }
  BOOST_DESCRIBE_CLASS(Singleton, (Object), (), (), ())

 private:
  static inline Ref<T> instance_;
};

}  // namespace client
