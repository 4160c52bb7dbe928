#pragma once
#include "client/core/pools/pool_element.h"

namespace client {

// A pooled element that somebody remembers, such as a target or a companion. The pool may use the
// element again for something else: from then on this reads as none.
template <class T>
struct LifeOf {
  LifeOf() = default;
  LifeOf(engine::None) {}
  LifeOf(const Ref<T>& element) : element_(element), life_(element ? element->Life : 0) {}

  operator Ref<T>() const {
    Ref<T> element = element_;
    return element && element->Life == life_ ? element : none;
  }
  explicit operator bool() const { return static_cast<bool>(Ref<T>(*this)); }
  Ref<T> operator->() const { return *this; }
  friend bool operator==(const LifeOf& a, const Ref<T>& b) { return Ref<T>(a) == b; }

 private:
  Weak<T> element_;
  int16_t life_ = 0;
};

// A callback that does nothing any more once the element's present life is over.
template <class T, class Told>
Delegate<void()> InThisLife(T* element, Told told) {
  return {element, [life = LifeOf<T>(Ref<T>(element)), told] {
            if (life) told();
          }};
}

}  // namespace client

// The rules read and write a LifeOf as the element itself.
template <class T>
struct client::lua::TypeOf<client::LifeOf<T>> : client::lua::ReferenceType<client::LifeOf<T>, T> {};
