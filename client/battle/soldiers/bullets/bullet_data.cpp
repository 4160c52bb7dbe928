/*
 * Makes the two plain records of bullet numbers known to Lua.
 */
#include "client/battle/soldiers/bullets/bullet_data.h"

namespace client {

LUA_EXPOSE(BulletData);
LUA_EXPOSE(ResultData);

}  // namespace client
