#pragma once
#include <algorithm>
#include <vector>

#include "engine/frame/loop.h"

namespace engine {

// The running components of a class, by id, for those who ask often: nobody walks through the scene.
// The class joins in its onEnable and leaves in its onDisable.
template <class T>
class Running {
 public:
  static void join(T& one) {
    auto place =
        std::ranges::upper_bound(list(), one.id(), {}, [](T* other) { return other->id(); });
    list().insert(place, &one);
  }
  static void leave(T& one) { std::erase(list(), &one); }
  // As it is now: who is told of them may switch them off.
  static std::vector<Ref<T>> all() {
    std::vector<Ref<T>> present;
    for (T* one : list()) present.emplace_back(one);
    return present;
  }

 private:
  static std::vector<T*>& list() {
    static auto& all = Loop::untilEnd<std::vector<T*>>();
    return all;
  }
};

}  // namespace engine
