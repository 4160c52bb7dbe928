#pragma once
#include <algorithm>
#include <vector>

#include "client/core/guarded_call.h"
#include "client/core/object.h"

namespace client {

// Objects that want to hear of something through the interface T. The list doesn't keep them alive.
// They may come and go while they are told: one that has left isn't called any more, one that has
// come is called from the next time on. One that fails stops no other.
template <class T>
class Listeners {
 public:
  // A listener that is added twice is told twice, until it is removed twice.
  void Add(const Ref<T>& listener) { listeners_.emplace_back(listener); }
  void Remove(const Ref<T>& listener) {
    auto found = std::find(listeners_.begin(), listeners_.end(), listener);
    if (found == listeners_.end()) return;
    *found = none;
    Tidy();
  }
  void Clear() {
    std::fill(listeners_.begin(), listeners_.end(), none);
    Tidy();
  }

  template <class Call>
  void Tell(Call call) {
    bool someLeft = false;
    ++telling_;
    for (size_t i = 0, count = listeners_.size(); i < count; ++i) {
      Ref<T> listener = listeners_[i];
      listener ? GuardedCall(*listener, call) : void(someLeft = true);
    }
    --telling_;
    if (someLeft) Tidy();
  }

 private:
  void Tidy() {
    if (telling_ > 0) return;
    std::erase_if(listeners_, [](const Weak<T>& listener) { return !listener; });
  }

  std::vector<Weak<T>> listeners_;
  int telling_ = 0;  // calls of `Tell` under way
};

}  // namespace client
