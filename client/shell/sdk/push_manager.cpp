#include "client/shell/sdk/push_manager.h"

#include "client/core/singletons.h"

namespace client {

Ref<PushManager> PushManager::Instance() {
  LUA_STATIC_GET(PushManager, Instance);
  return Singletons::Only<PushManager>();
}

void PushManager::Start() { LUA_METHOD(Start); }

void PushManager::OnApplicationPause(bool pause) { LUA_METHOD(OnApplicationPause, pause); }

}  // namespace client
