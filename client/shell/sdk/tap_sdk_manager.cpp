/*
 * Passes calls on to the engine's analytics service and decides which get through. Starting the
 * service and reading the device id need no publisher; naming the user, describing him and
 * counting events do. Counting also needs an earlier SetUserId.
 */
#include "client/shell/sdk/tap_sdk_manager.h"

#include "client/core/settings.h"
#include "client/core/singletons.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/device/device.h"
#include "engine/services/services.h"

namespace client {
namespace {

bool HasPublisher() { return SDKManager::Instance()->sdkType == ESDKType::BVSDK; }

}  // namespace

void TapSDKManager::Init(const std::string& channel) {
  LUA_STATIC(TapSDKManager, Init, channel);
  engine::services().analytics->start(Settings::Text("analyticsClientId"), channel,
                                      engine::device().version);
}

void TapSDKManager::SetUserId(const std::string& userId) {
  LUA_STATIC(TapSDKManager, SetUserId, userId);
  if (!HasPublisher()) return;
  setUserId_ = true;
  // The flag is static, so no object's end would clear it; its reset is handed to Singletons
  // instead.
  Singletons::Remember([] { setUserId_ = false; });
  engine::services().analytics->setUser(userId);
}

void TapSDKManager::SetUserIdByBVSDK() {
  LUA_STATIC(TapSDKManager, SetUserIdByBVSDK);
  Ref<SDKManager> sdk = SDKManager::Instance();
  SetUserId(sdk->appId() + "-" + sdk->appUid().value_or(""));
}

void TapSDKManager::SetUserInfo(const std::string& serverName, const std::string& userName,
                                int level) {
  LUA_STATIC(TapSDKManager, SetUserInfo, serverName, userName, level);
  if (HasPublisher()) engine::services().analytics->setUserInfo(serverName, userName, level);
}

std::string TapSDKManager::GetDeviceId() {
  LUA_STATIC(TapSDKManager, GetDeviceId);
  return engine::services().analytics->deviceId();
}

void TapSDKManager::TrackEvent(const std::string& eventName) {
  LUA_STATIC(TapSDKManager, TrackEvent, eventName);
  // The event's name is itself the preference key. The first "#1start_cg_end" finds 0, is sent and
  // stores 1; the next finds 1 and stops here. A dropped event stores nothing.
  if (!HasPublisher() || !setUserId_ || UPlayerPrefs::GetInt(eventName) != 0) return;
  engine::services().analytics->track(eventName);
  UPlayerPrefs::SetInt(eventName, 1);
}

}  // namespace client
