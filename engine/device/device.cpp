#include "engine/device/device.h"

#include "engine/frame/loop.h"

namespace engine {

Device& device() {
  static Device& device = Loop::untilEnd<Device>();
  return device;
}

}  // namespace engine
