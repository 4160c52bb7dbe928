#pragma once
#include <algorithm>
#include <vector>

#include "engine/frame/loop.h"

namespace engine {

// Lists the running components of a class, by id, for those who ask often, so that nobody has to
// walk through the scene. The class joins in its onEnable and leaves in its onDisable.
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
  // A copy of the list as it is now, since whoever is told of the components may switch them off.
  static std::vector<Ref<T>> all() { return collect<Ref<T>>(); }
  // The list without counting references, for whoever looks at thousands of components. Their
  // memory stays until the end of the frame.
  static std::vector<T*> forThisFrame() { return collect<T*>(); }

 private:
  // A component that has left only leaves its entry empty, so that thousands may leave at once.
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
