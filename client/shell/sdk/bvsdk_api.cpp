#include "client/shell/sdk/bvsdk_api.h"

#include "client/shell/sdk/bv_debug_log.h"
#include "client/shell/sdk/bvsdk_data.h"
#include "engine/base/record.h"
#include "engine/device/bridge.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"

namespace client::Bvsdk {

using engine::Bridge;

BvsdkAPI::BvsdkAPI() { LUA_CONSTRUCTOR(BvsdkAPI); }

Ref<BvsdkAPI> BvsdkAPI::Instance() {
  LUA_STATIC_GET(BvsdkAPI, Instance);
  return instance_.lock();
}

void BvsdkAPI::wake() {
  LUA_METHOD(wake);
  if (instance_) {
    engine::Log::error("ERROR: Multiple BVSDK Instance Found");
    engine::destroyNow(object());
    return;
  }
  instance_ = Weak<BvsdkAPI>(this);
  engine::keep(object());
  if (name() != "BvsdkAPI") {
    engine::Log::error("nodeobject name changed! this will affect native callback!");
  }
}

void BvsdkAPI::onEnable() {
  LUA_METHOD(onEnable);
  Instance()->sdkStart();
}

void BvsdkAPI::sdkStart() {
  LUA_METHOD(sdkStart);
  try {
    BvDebugLog::Log("sdkStart");
    Bridge::callStatic(bvsdkEngineWrapClassname, "setDebug", {BVSDKData::Instance()->debugOn});
    Bridge::callStatic(bvsdkEngineWrapClassname, "sdk_start");
  } catch (const std::exception&) {
    // Nobody will answer this start, but a login may wait for it.
    engine::Loop::sendText("BvsdkAPI", "sdkInitFail", "");
    throw;
  }
}

std::string BvsdkAPI::getSdkVersion() {
  LUA_METHOD(getSdkVersion);
  return Bridge::ask<std::string>(bvsdkapiClassname, "getSdkVersion");
}

void BvsdkAPI::loginInit() {
  LUA_METHOD(loginInit);
  Bridge::callStatic(bvsdkapiClassname, "loginInit");
}

void BvsdkAPI::loginInitWithCustomId(const std::string& customId) {
  LUA_METHOD(loginInitWithCustomId, customId);
  Bridge::callStatic(bvsdkapiClassname, "loginInitWithCustomId", {customId});
}

void BvsdkAPI::loginGetUser() {
  LUA_METHOD(loginGetUser);
  Bridge::callStatic(bvsdkapiClassname, "loginGetUser");
}

void BvsdkAPI::loginNewUser() {
  LUA_METHOD(loginNewUser);
  Bridge::callStatic(bvsdkapiClassname, "loginNewUser");
}

void BvsdkAPI::loginRestoreUser(const std::string& restoreCode) {
  LUA_METHOD(loginRestoreUser, restoreCode);
  Bridge::callStatic(bvsdkapiClassname, "loginRestoreUser", {restoreCode});
}

std::string BvsdkAPI::getGenId() {
  LUA_METHOD(getGenId);
  return Bridge::ask<std::string>(bvsdkapiClassname, "getGenId");
}

std::string BvsdkAPI::getAccessToken() {
  LUA_METHOD(getAccessToken);
  return Bridge::ask<std::string>(bvsdkapiClassname, "getAccessToken");
}

std::string BvsdkAPI::getRestoreCode() {
  LUA_METHOD(getRestoreCode);
  return Bridge::ask<std::string>(bvsdkapiClassname, "getRestoreCode");
}

std::string BvsdkAPI::getTrackId() {
  LUA_METHOD(getTrackId);
  return Bridge::ask<std::string>(bvsdkapiClassname, "getTrackId");
}

std::string BvsdkAPI::getBvUserId() {
  LUA_METHOD(getBvUserId);
  return Bridge::ask<std::string>(bvsdkapiClassname, "getUserID");
}

void BvsdkAPI::copyRestoreCodeToClipBoard() {
  LUA_METHOD(copyRestoreCodeToClipBoard);
  Bridge::callStatic(bvsdkEngineWrapClassname, "copyRestoreCodeToClipBoard");
}

void BvsdkAPI::setPlayerServerIDGameID(const std::string& serverId, const std::string& playerId) {
  LUA_METHOD(setPlayerServerIDGameID, serverId, playerId);
  Bridge::callStatic(bvsdkapiClassname, "setPlayerServerIDGameID", {serverId, playerId});
}

void BvsdkAPI::showFAQ() {
  LUA_METHOD(showFAQ);
  Bridge::callStatic(bvsdkEngineWrapClassname, "showFaq");
}

void BvsdkAPI::showConversation(const std::string& metaDataJson) {
  LUA_METHOD(showConversation, metaDataJson);
  Bridge::callStatic(bvsdkEngineWrapClassname, "showContactUs", {metaDataJson});
}

void BvsdkAPI::logFtue(int step) {
  LUA_METHOD(logFtue, step);
  Bridge::callStatic(bvsdkapiClassname, "logFtue", {step});
}

void BvsdkAPI::logLevel(int level, int type) {
  LUA_METHOD(logLevel, level, type);
  Bridge::callStatic(bvsdkapiClassname, "logLevel",
                     {level, engine::enumName(static_cast<BVlevelType>(type))});
}

void BvsdkAPI::logTutorialComplete() {
  LUA_METHOD(logTutorialComplete);
  Bridge::callStatic(bvsdkapiClassname, "logTutorialComplete");
}

void BvsdkAPI::logAdjustEvent(const std::string& token) {
  LUA_METHOD(logAdjustEvent, token);
  Bridge::callStatic(bvsdkapiClassname, "logAdjustEvent", {token});
}

void BvsdkAPI::logAdjustRevenueEvent(const std::string& token, double price,
                                     const std::string& currency) {
  LUA_METHOD(logAdjustRevenueEvent, token, price, currency);
  Bridge::callStatic(bvsdkapiClassname, "logAdjustRevenueEvent", {token, price, currency});
}

void BvsdkAPI::logPatchingStart() {
  LUA_METHOD(logPatchingStart);
  Bridge::callStatic(bvsdkapiClassname, "logPatchingStart");
}

void BvsdkAPI::logPatchingEnd() {
  LUA_METHOD(logPatchingEnd);
  Bridge::callStatic(bvsdkapiClassname, "logPatchingEnd");
}

void BvsdkAPI::logResourceUnzipStart() {
  LUA_METHOD(logResourceUnzipStart);
  Bridge::callStatic(bvsdkapiClassname, "logResourceUnzipStart");
}

void BvsdkAPI::logResourceUnzipEnd() {
  LUA_METHOD(logResourceUnzipEnd);
  Bridge::callStatic(bvsdkapiClassname, "logResourceUnzipEnd");
}

void BvsdkAPI::logCustomEvent(const std::string& eventname, const std::string& jsondata) {
  LUA_METHOD(logCustomEvent, eventname, jsondata);
  Bridge::callStatic(bvsdkapiClassname, "logCustomEvent", {eventname, jsondata});
}

void BvsdkAPI::fetchFcmToken() {
  LUA_METHOD(fetchFcmToken);
  Bridge::callStatic(bvsdkapiClassname, "fetchFcmToken");
}

void BvsdkAPI::subscribeToTopic(const std::string& topic) {
  LUA_METHOD(subscribeToTopic, topic);
  Bridge::callStatic(bvsdkapiClassname, "subscribeToTopic", {topic});
}

void BvsdkAPI::unsubscribeFromTopic(const std::string& topic) {
  LUA_METHOD(unsubscribeFromTopic, topic);
  Bridge::callStatic(bvsdkapiClassname, "unsubscribeFromTopic", {topic});
}

int BvsdkAPI::GetPermissionRequestStatus() {
  LUA_METHOD(GetPermissionRequestStatus);
  return Bridge::ask<int>(bvsdkEngineWrapClassname, "evaluatePermissionRequestStatus");
}

void BvsdkAPI::RequestNotificationPermission() {
  LUA_METHOD(RequestNotificationPermission);
  Bridge::callStatic(bvsdkEngineWrapClassname, "requestNotificationPermission");
}

void BvsdkAPI::OpenAppNotificationSettings() {
  LUA_METHOD(OpenAppNotificationSettings);
  Bridge::callStatic(bvsdkEngineWrapClassname, "openAppNotificationSettings");
}

void BvsdkAPI::registerPushNotification() { LUA_METHOD(registerPushNotification); }

void BvsdkAPI::requestTrackingAuthorization() { LUA_METHOD(requestTrackingAuthorization); }

int BvsdkAPI::getTrackingAuthorizationStatus() {
  LUA_METHOD(getTrackingAuthorizationStatus);
  return -1;
}

bool BvsdkAPI::doIneedToDisplayATTPopup() {
  LUA_METHOD(doIneedToDisplayATTPopup);
  return false;
}

REGISTER_TYPE(BvsdkAPI);
LUA_EXPOSE(BvsdkAPI::BVlevelType);

}  // namespace client::Bvsdk
