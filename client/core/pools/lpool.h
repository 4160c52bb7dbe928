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
  static constexpr int capacity = 400;  // records made at the first use

  static Ref<T> Get() {
    LUA_STATIC(LPool, Get);
    if (initSize_ == 0) Fill();
    if (queue_.empty()) return New<T>();
    Ref<T> element = std::move(queue_.front());
    queue_.pop_front();
    return element;
  }
  // Takes an element back. There is no check and no limit: hand each one back once.
  static void Release(Ref<T> element) {
    LUA_STATIC(LPool, Release, element);
    queue_.push_back(std::move(element));
  }
  BOOST_DESCRIBE_CLASS(LPool, (), (capacity), (), ())

 private:
  static void Fill() {
    LUA_STATIC(LPool, Fill);
    for (; initSize_ < capacity; ++initSize_) queue_.push_back(New<T>());
    Singletons::Remember([] {
      queue_.clear();
      initSize_ = 0;
    });
  }

  static inline std::deque<Ref<T>> queue_;
  static inline int initSize_ = 0;
};

}  // namespace client::Vorn::Anim
