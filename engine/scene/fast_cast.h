#pragma once
#include <cstddef>
#include <cstdint>
#include <limits>
#include <typeinfo>

#include "engine/scene/component.h"

namespace engine {

// A fast dynamic_cast for whoever asks thousands of components whether they are a T. A class never
// becomes a T later, so the main thread looks at each class once.
template <class T>
T* fastCast(Component& component) {
  if (!onMainThread()) return dynamic_cast<T*>(&component);
  constexpr ptrdiff_t isNone = std::numeric_limits<ptrdiff_t>::min();
  struct Known {
    const std::type_info* type = nullptr;
    ptrdiff_t offset = 0;
  };
  constexpr size_t size = 256;
  static Known known[size];
  const std::type_info* type = &typeid(component);
  Known& entry = known[reinterpret_cast<uintptr_t>(type) / sizeof(void*) % size];
  char* address = reinterpret_cast<char*>(&component);
  if (entry.type != type) {
    T* cast = dynamic_cast<T*>(&component);
    entry = {type, cast ? reinterpret_cast<char*>(cast) - address : isNone};
  }
  return entry.offset == isNone ? nullptr : reinterpret_cast<T*>(address + entry.offset);
}

}  // namespace engine
