#include "client/world/scene/big_world_scene_manager.h"

namespace client {

BigWorldSceneManager::BigWorldSceneManager() { LUA_CONSTRUCTOR(BigWorldSceneManager); }

}  // namespace client
