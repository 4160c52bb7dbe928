/*
 * Makes ShootSceneManager known to Lua; it holds no logic.
 */
#include "client/shooter/core/shoot_scene_manager.h"

namespace client {

LUA_EXPOSE(ShootSceneManager);

}  // namespace client
