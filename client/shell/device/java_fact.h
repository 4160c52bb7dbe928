#pragma once
#include <type_traits>

#include "engine/bridge.h"

namespace client {

// What a Java class of the device answers to the call in `ask`, as a T. A missing class answers 0,
// an empty text or none.
template <class T, class Ask>
T JavaFact(Ask&& ask) {
  engine::JavaValue answer;
  try {
    answer = ask();
  } catch (const engine::BridgeError&) {
  }
  return std::visit(
      [](auto& value) -> T {
        using Given = std::remove_cvref_t<decltype(value)>;
        constexpr bool numbers = std::is_arithmetic_v<T> && std::is_arithmetic_v<Given>;
        if constexpr (std::is_same_v<T, Given>) {
          return value;
        } else if constexpr (numbers) {
          return static_cast<T>(value);
        } else {
          return T();
        }
      },
      answer);
}

}  // namespace client
