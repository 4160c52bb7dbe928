#pragma once
#include "engine/device/bridge.h"

namespace client {

// What `ask` learns from the device's Java classes. Where they don't answer it is 0, empty or none.
template <class Ask>
auto JavaFact(const Ask& ask) -> decltype(ask()) {
  try {
    return ask();
  } catch (const engine::BridgeError&) {
    return decltype(ask())();
  }
}

}  // namespace client
