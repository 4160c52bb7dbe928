#include "client/world/scene/world_scene_manager_base.h"

namespace client {

void WorldSceneManagerBase::OnExit() { LUA_METHOD(OnExit); }

}  // namespace client
