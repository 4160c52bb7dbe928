#include "client/world/scene/world_scene_manager_base.h"

namespace client {

void WorldSceneManagerBase::OnExit() { LUA_METHOD(OnExit); }

void WorldSceneManagerBase::ReceiveMsg(int message, const Args& args) {
  LUA_METHOD(ReceiveMsg, message, args);
}

}  // namespace client
