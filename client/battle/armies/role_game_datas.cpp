/*
 * Makes both record types known to Lua and to the type registry.
 */
#include "client/battle/armies/role_game_datas.h"

namespace client {

LUA_EXPOSE(RoleGameDatas);
LUA_EXPOSE(RoleData);
REGISTER_TYPE(RoleGameDatas);
REGISTER_TYPE(RoleData);

}  // namespace client
