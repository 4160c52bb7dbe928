#include "client/shell/sdk/yim_sdk_manager.h"

namespace client {

Ref<YIMSDKManager> YIMSDKManager::GetInstance() {
  LUA_STATIC(YIMSDKManager, GetInstance);
  return Instance();
}

void YIMSDKManager::Init() { LUA_METHOD(Init); }

void YIMSDKManager::LoginOut() { LUA_METHOD(LoginOut); }

}  // namespace client

template class client::Singleton<client::YIMSDKManager>;
