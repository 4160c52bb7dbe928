/*
 * Carries the SDK's operations over the bridge to two Java classes; two macros write most of the
 * methods that have no parameters. CALL_JAVA methods return nothing, and their outcome, if there
 * is one, arrives later as a message, while ASK_JAVA methods return Java's text directly. The
 * component registers itself in wake, and onEnable then starts the SDK through that registration.
 */
#include "client/shell/sdk/bvsdk_api.h"

#include "client/shell/sdk/bv_debug_log.h"
#include "client/shell/sdk/bvsdk_data.h"
#include "engine/base/record.h"
#include "engine/device/bridge.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"

namespace client::Bvsdk {

using engine::Bridge;

// Defines an operation without parameters by the Java method that does it.
#define CALL_JAVA(Name, javaClass, javaName) \
  void BvsdkAPI::Name() {                    \
    LUA_METHOD(Name);                        \
    Bridge::callStatic(javaClass, javaName); \
  }                                          \
  static_assert(true)
// Defines a query that returns a text. It asks bvsdkapiClassname in all cases, so a method of the
// wrapper class can't be defined with it. The static_assert takes the semicolon that follows each
// use.
#define ASK_JAVA(Name, javaName)                                  \
  std::string BvsdkAPI::Name() {                                  \
    LUA_METHOD(Name);                                             \
    return Bridge::ask<std::string>(bvsdkapiClassname, javaName); \
  }                                                               \
  static_assert(true)

BvsdkAPI::BvsdkAPI() { LUA_CONSTRUCTOR(BvsdkAPI); }

// The component is held weakly, so the answer is null before wake has run and again once the
// component is destroyed.
Ref<BvsdkAPI> BvsdkAPI::Instance() { LUA_STATIC_GET(BvsdkAPI, Instance, instance_.lock()); }

void BvsdkAPI::wake() {
  LUA_METHOD(wake);
  // A second component removes its whole scene object, along with whatever else was added to it.
  // The return leaves instance_ with the first.
  if (instance_) {
    engine::Log::error("ERROR: Multiple BVSDK Instance Found");
    engine::destroyNow(object());
    return;
  }
  instance_ = Weak<BvsdkAPI>(this);
  engine::keep(object());
  // Texts find their object by this name, as the one sent in sdkStart does. Under another name the
  // answers would not arrive; the component logs this and carries on.
  if (name() != "BvsdkAPI") {
    engine::Log::error("nodeobject name changed! this will affect native callback!");
  }
}

void BvsdkAPI::onEnable() {
  LUA_METHOD(onEnable);
  // Relies on wake having set instance_, since the call goes to the registered component.
  Instance()->sdkStart();
}

void BvsdkAPI::sdkStart() {
  LUA_METHOD(sdkStart);
  try {
    // Stands inside the try because the log line itself asks Java for the version, and can fail
    // like the two calls below.
    BvDebugLog::Log("sdkStart");
    // Handed over first, so that the setting is already there when sdk_start runs.
    Bridge::callStatic(bvsdkEngineWrapClassname, "setDebug", {BVSDKData::Instance()->debugOn});
    Bridge::callStatic(bvsdkEngineWrapClassname, "sdk_start");
  } catch (const std::exception&) {
    // Nobody will answer this start, but a login may wait for the answer.
    engine::Loop::sendText("BvsdkAPI", "sdkInitFail", "");
    // The caller still learns of the failure. BVSDK::Login catches it, and the text sent above
    // settles the login that waits.
    throw;
  }
}

ASK_JAVA(getSdkVersion, "getSdkVersion");
// Returns before the login step is done. The outcome comes as loginInitSuccess or loginInitFail,
// and only then does BVSDK go on to loginGetUser.
CALL_JAVA(loginInit, bvsdkapiClassname, "loginInit");

void BvsdkAPI::loginInitWithCustomId(const std::string& customId) {
  LUA_METHOD(loginInitWithCustomId, customId);
  Bridge::callStatic(bvsdkapiClassname, "loginInitWithCustomId", {customId});
}

CALL_JAVA(loginGetUser, bvsdkapiClassname, "loginGetUser");
CALL_JAVA(loginNewUser, bvsdkapiClassname, "loginNewUser");

void BvsdkAPI::loginRestoreUser(const std::string& restoreCode) {
  LUA_METHOD(loginRestoreUser, restoreCode);
  Bridge::callStatic(bvsdkapiClassname, "loginRestoreUser", {restoreCode});
}

ASK_JAVA(getGenId, "getGenId");
ASK_JAVA(getAccessToken, "getAccessToken");
ASK_JAVA(getRestoreCode, "getRestoreCode");
ASK_JAVA(getTrackId, "getTrackId");
// The Java name differs from the method's here, as it does for showFAQ and showConversation, so
// the two can't be matched by name alone.
ASK_JAVA(getBvUserId, "getUserID");
CALL_JAVA(copyRestoreCodeToClipBoard, bvsdkEngineWrapClassname, "copyRestoreCodeToClipBoard");

void BvsdkAPI::setPlayerServerIDGameID(const std::string& serverId, const std::string& playerId) {
  LUA_METHOD(setPlayerServerIDGameID, serverId, playerId);
  // Both are texts, so the compiler won't notice if they are swapped: the server comes first, then
  // the player.
  Bridge::callStatic(bvsdkapiClassname, "setPlayerServerIDGameID", {serverId, playerId});
}

CALL_JAVA(showFAQ, bvsdkEngineWrapClassname, "showFaq");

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
  // Java gets the kind as the enumerator's name, so level_guild arrives as "level_guild". Renaming
  // an enumerator therefore changes what is sent.
  Bridge::callStatic(bvsdkapiClassname, "logLevel",
                     {level, engine::enumName(static_cast<BVlevelType>(type))});
}

CALL_JAVA(logTutorialComplete, bvsdkapiClassname, "logTutorialComplete");

void BvsdkAPI::logAdjustEvent(const std::string& token) {
  LUA_METHOD(logAdjustEvent, token);
  Bridge::callStatic(bvsdkapiClassname, "logAdjustEvent", {token});
}

void BvsdkAPI::logAdjustRevenueEvent(const std::string& token, double price,
                                     const std::string& currency) {
  LUA_METHOD(logAdjustRevenueEvent, token, price, currency);
  Bridge::callStatic(bvsdkapiClassname, "logAdjustRevenueEvent", {token, price, currency});
}

CALL_JAVA(logPatchingStart, bvsdkapiClassname, "logPatchingStart");
CALL_JAVA(logPatchingEnd, bvsdkapiClassname, "logPatchingEnd");
CALL_JAVA(logResourceUnzipStart, bvsdkapiClassname, "logResourceUnzipStart");
CALL_JAVA(logResourceUnzipEnd, bvsdkapiClassname, "logResourceUnzipEnd");

void BvsdkAPI::logCustomEvent(const std::string& eventname, const std::string& jsondata) {
  LUA_METHOD(logCustomEvent, eventname, jsondata);
  // The JSON goes out as it came; its form is not checked here.
  Bridge::callStatic(bvsdkapiClassname, "logCustomEvent", {eventname, jsondata});
}

// Gives no token back. Tokens arrive as messages at the BvsdkAPICallback.
CALL_JAVA(fetchFcmToken, bvsdkapiClassname, "fetchFcmToken");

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
  // Java's number is passed on without being interpreted.
  return Bridge::ask<int>(bvsdkEngineWrapClassname, "evaluatePermissionRequestStatus");
}

CALL_JAVA(RequestNotificationPermission, bvsdkEngineWrapClassname, "requestNotificationPermission");
CALL_JAVA(OpenAppNotificationSettings, bvsdkEngineWrapClassname, "openAppNotificationSettings");

// Calls no Java, and neither do the three methods below.
void BvsdkAPI::registerPushNotification() { LUA_METHOD(registerPushNotification); }

void BvsdkAPI::requestTrackingAuthorization() { LUA_METHOD(requestTrackingAuthorization); }

int BvsdkAPI::getTrackingAuthorizationStatus() {
  LUA_METHOD(getTrackingAuthorizationStatus);
  // A fixed answer that says nothing about the device's real state.
  return -1;
}

bool BvsdkAPI::doIneedToDisplayATTPopup() {
  LUA_METHOD(doIneedToDisplayATTPopup);
  return false;
}

REGISTER_TYPE(BvsdkAPI);
// Gives Lua the names of the level kinds, as logLevel takes its type as a plain int.
LUA_EXPOSE(BvsdkAPI::BVlevelType);

}  // namespace client::Bvsdk
