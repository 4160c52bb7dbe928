#include "client/shell/sdk/yim_sdk_manager.h"

#include "client/core/singletons.h"

namespace client {

Ref<YIMSDKManager> YIMSDKManager::GetInstance() {
  LUA_STATIC(YIMSDKManager, GetInstance);
  return Singletons::Only<YIMSDKManager>();
}

void YIMSDKManager::Init() { LUA_METHOD(Init); }

void YIMSDKManager::LoginOut() { LUA_METHOD(LoginOut); }

}  // namespace client
