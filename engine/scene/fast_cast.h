#pragma once
#include <cstddef>
#include <cstdint>
#include <limits>
#include <typeinfo>

#include "engine/scene/scene_object.h"

namespace engine {

// A fast dynamic_cast for whoever asks thousands of components whether they are a T, on the main
// thread. A class never becomes a T later, so each class is looked at once.
template <class T>
T* fastCast(Component& component) {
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

// The object's first component that is a T, found by the fast cast.
template <class T>
T* fastGet(const SceneObject& object) {
  for (const Ref<Component>& component : object.components()) {
    T* fits = component ? fastCast<T>(*component.evenIfGone()) : nullptr;
    if (fits) return fits;
  }
  return nullptr;
}

}  // namespace engine
