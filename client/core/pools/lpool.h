#pragma once
#include <deque>

#include "client/core/object.h"
#include "client/core/singletons.h"

namespace client::Vorn::Anim {

// Recycles the small records of animation commands, so that steady play allocates nothing. One
// queue for each type.
template <class T>
class LPool {
 public:
  static constexpr int capacity = 400;  // made at the first use

  static Ref<T> Get() {
    LUA_STATIC(LPool, Get);
    if (_initSize == 0) Fill();
    if (queue.empty()) return New<T>();
    Ref<T> element = std::move(queue.front());
    queue.pop_front();
    return element;
  }
  // There is no check and no limit: hand each one back once.
  static void Release(const Ref<T>& element) {
    LUA_STATIC(LPool, Release, element);
    queue.push_back(element);
  }
  BOOST_DESCRIBE_CLASS(LPool, (), (capacity), (), ())

 private:
  static void Fill() {
    LUA_STATIC(LPool, Fill);
    for (; _initSize < capacity; ++_initSize) queue.push_back(New<T>());
    Singletons::Remember([] {
      queue.clear();
      _initSize = 0;
    });
  }

  static inline std::deque<Ref<T>> queue;
  static inline int _initSize = 0;
};

}  // namespace client::Vorn::Anim
