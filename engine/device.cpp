#include "engine/device.h"

#include "engine/loop.h"

namespace engine {

Device& device() {
  static auto* one = [] {
    Loop::atEnd([] { device() = Device(); });
    return new Device;
  }();
  return *one;
}

}  // namespace engine
