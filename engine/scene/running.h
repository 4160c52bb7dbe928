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
    auto place = find(one);
    if (place != list().end() && place->id == one.id()) {
      place->one = &one;
    } else {
      list().insert(place, {one.id(), &one});
    }
  }
  static void leave(T& one) {
    auto place = find(one);
    if (place != list().end() && place->id == one.id()) place->one = nullptr;
  }
  // As it is now: who is told of them may switch them off.
  static std::vector<Ref<T>> all() { return collect<Ref<T>>(); }
  // The same uncounted, for whoever looks at thousands. Their memory stays until the end of the frame.
  static std::vector<T*> forThisFrame() { return collect<T*>(); }

 private:
  // Without its object once that has left, so that thousands may leave at once.
  struct Entry {
    int id;
    T* one;
  };

  template <class Pointer>
  static std::vector<Pointer> collect() {
    std::erase_if(list(), [](const Entry& entry) { return !entry.one; });
    std::vector<Pointer> present;
    present.reserve(list().size());
    for (const Entry& entry : list()) present.emplace_back(entry.one);
    return present;
  }
  static auto find(const T& one) {
    return std::ranges::lower_bound(list(), one.id(), {}, &Entry::id);
  }
  static std::vector<Entry>& list() {
    static auto& all = Loop::untilEnd<std::vector<Entry>>();
    return all;
  }
};

}  // namespace engine
