/*
 * Exposes the maze hero status and the level description to Lua.
 */
#include "client/shooter/level/shoot_level_info.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(ShootMazeHeroStatus);
LUA_EXPOSE(ShootLevelInfo);

}  // namespace client::Vorn::ShootingGame
