/*
 * Makes the numbers and names of GameDefine known to Lua.
 */
#include "client/shooter/level/game_define.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(GameDefine);
}  // namespace client::Vorn::ShootingGame
