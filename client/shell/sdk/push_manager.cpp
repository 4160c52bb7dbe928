#include "client/shell/sdk/push_manager.h"

namespace client {

void PushManager::Start() { LUA_METHOD(Start); }

void PushManager::OnApplicationPause(bool pause) { LUA_METHOD(OnApplicationPause, pause); }

}  // namespace client

template class client::Singleton<client::PushManager>;
