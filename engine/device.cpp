/*
 * Gets the Device from Loop::untilEnd once and returns that same one on each call.
 */
#include "engine/device.h"

#include "engine/loop.h"

namespace engine {

Device& device() {
  static Device& device = Loop::untilEnd<Device>();
  return device;
}

}  // namespace engine
