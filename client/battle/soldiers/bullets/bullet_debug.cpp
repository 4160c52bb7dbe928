/*
 * Makes the inspection component known to Lua and the engine's type registry.
 */
#include "client/battle/soldiers/bullets/bullet_debug.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(BulletDebug);
REGISTER_TYPE(BulletDebug);

}  // namespace client
