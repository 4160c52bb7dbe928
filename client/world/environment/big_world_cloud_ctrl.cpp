/*
 * Makes the component known to Lua and to the type registry.
 */
#include "client/world/environment/big_world_cloud_ctrl.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(BigWorldCloudCtrl);
REGISTER_TYPE(BigWorldCloudCtrl);

}  // namespace client
