#include "client/shell/device/memory_utils.h"

#include "engine/device.h"

namespace client {

int MemoryUtils::SystemMemSize() {
  LUA_STATIC(MemoryUtils, SystemMemSize);
  return engine::device().memory;
}

}  // namespace client
