/*
 * Registers the type of the device list and exposes it to Lua.
 */
#include "client/assets/devices_config.h"

namespace client {

REGISTER_TYPE(DevicesConfig);
LUA_EXPOSE(DevicesConfig);

}  // namespace client
