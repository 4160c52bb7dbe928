/*
 * Holds what publishers share unless they override it. The player's id is kept here and passed on
 * to crash reporting and chat, while the logging calls do nothing and there is no push token.
 */
#include "client/shell/sdk/sdk_base.h"

#include "client/shell/sdk/bugly_custom_ins.h"
#include "client/shell/sdk/yim_sdk_manager.h"
#include "engine/device/device.h"

namespace client {

void SDKBase::VisitWeb(const std::string& url) {
  LUA_METHOD(VisitWeb, url);
  // Only adds the address to the device's list; nothing is opened at this point.
  engine::device().openedAddresses.push_back(url);
}

void SDKBase::SetUserInfo(int64_t uid, int serverGroup) {
  LUA_METHOD(SetUserInfo, uid, serverGroup);
  BuglyCustomIns::instance()->SetBuglyUserId(std::to_string(uid));
  YIMSDKManager::GetInstance()->SetUserUid(std::to_string(uid), std::to_string(serverGroup));
  playerUid_ = uid;
}

int64_t SDKBase::GetUserUid() {
  LUA_METHOD(GetUserUid);
  // 0 until SetUserInfo has been called.
  return playerUid_;
}

std::string SDKBase::GetRemotePushToken() {
  LUA_METHOD(GetRemotePushToken);
  return "";
}

void SDKBase::LogLevel(int level, int type) { LUA_METHOD(LogLevel, level, type); }

void SDKBase::LogCustomEvent(const std::string& key, const std::string& param) {
  LUA_METHOD(LogCustomEvent, key, param);
}

}  // namespace client
