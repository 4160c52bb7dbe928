/*
 * Connects the game with the publisher's SDK: calls go out through BvsdkAPI, and answers come back
 * through the static lists of BvsdkAPICallback and reach the rules as events. SDKInitSuccess sets
 * isInited, which opens the way for the other calls. Before that, queries give nullopt and logs or
 * help requests are dropped, while Login waits in a routine for the start to succeed or fail.
 */
#include "client/shell/sdk/bvsdk.h"

#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/settings.h"
#include "client/core/threads/task_manager.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/sdk/bvsdk_api_callback.h"
#include "client/shell/sdk/sdk_manager.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "engine/scene/scene.h"
#include "engine/services/services.h"

namespace client {
void BVSDK::Init() {
  LUA_METHOD(Init);
  // The scene object is made and the handlers are added only when no component exists yet, so a
  // second Init doesn't add them twice.
  if (!Bvsdk::BvsdkAPI::Instance()) {
    Ref<engine::SceneObject> object = engine::createObject("BvsdkAPI");
    object->add<Bvsdk::BvsdkAPI>();
    object->add<Bvsdk::BvsdkAPICallback>();
    AttachHandlers();
    // A failure in here is caught, so the rest of Init still runs.
    engine::guarded("Social network", [] { engine::services().socialNetwork->start(); });
  }
  // Stands outside the branch, so that an Init which finds the component already made gets it too.
  bvsdkAPI = Bvsdk::BvsdkAPI::Instance();
  engine::guarded("Analytics",
                  [] { TapSDKManager::Init(engine::enumName(SDKManager::Instance()->sdkType)); });
}

void BVSDK::AttachHandlers() {
  LUA_METHOD(AttachHandlers);
  using Answers = Bvsdk::BvsdkAPICallback;
  Answers::sdkInitSuccessCallback.add({this, &BVSDK::SDKInitSuccess});
  Answers::sdkInitFailCallback.add({this, &BVSDK::SDKInitFail});
  Answers::loginInitSuccessCallback.add({this, &BVSDK::LoginInitSuccess});
  Answers::loginInitFailCallback.add({this, &BVSDK::LoginInitFail});
  Answers::loginGetUserSuccessCallback.add({this, &BVSDK::LoginGetUserSuccess});
  Answers::loginGetUserFailCallback.add({this, &BVSDK::LoginGetUserFail});
  Answers::loginNewUserSuccessCallback.add({this, &BVSDK::LoginNewUserSuccess});
  Answers::loginNewUserFailCallback.add({this, &BVSDK::LoginNewUserFail});
  Answers::loginRestoreUserSuccessCallback.add({this, &BVSDK::LoginRestoreUserSuccess});
  Answers::loginRestoreUserFailCallback.add({this, &BVSDK::LoginRestoreUserFail});
  Answers::receiveATTResultCallback.add({this, &BVSDK::ReceiveATTResultCallback});
  // Push tokens have only one listener.
  for (auto* tokens : {&Answers::autoFcmTokenCallback, &Answers::manualFcmTokenCallback}) {
    tokens->clear();
    tokens->add({this, &BVSDK::OnFcmToken});
  }
}

std::string BVSDK::GetAppId() {
  LUA_METHOD(GetAppId);
  return Settings::Text("publisherAppId");
}

std::optional<std::string> BVSDK::GetAppUid() {
  LUA_METHOD(GetAppUid);
  // isLogin_ turns true in LoginGetUserSuccess alone. The token and the restore code below need
  // only the started SDK.
  if (!isInited || !isLogin_) return std::nullopt;
  return bvsdkAPI->getBvUserId();
}

std::optional<std::string> BVSDK::GetAppToken() {
  LUA_METHOD(GetAppToken);
  if (!isInited) return std::nullopt;
  return bvsdkAPI->getAccessToken();
}

std::optional<std::string> BVSDK::GetRestoreCode() {
  LUA_METHOD(GetRestoreCode);
  if (!isInited) return std::nullopt;
  return bvsdkAPI->getRestoreCode();
}

void BVSDK::ShowFAQ() {
  LUA_METHOD(ShowFAQ);
  if (isInited) bvsdkAPI->showFAQ();
}

void BVSDK::ShowCustomerService(const std::string& msg) {
  LUA_METHOD(ShowCustomerService, msg);
  if (isInited) bvsdkAPI->showConversation(msg);
}

void BVSDK::Login() {
  LUA_METHOD(Login);
  if (isInited) return bvsdkAPI->loginInit();
  // The routine gives up its first frame before it looks at the flags, so the old failure is
  // cleared below by then.
  TaskManager::CreateTask(LoginOnceStarted(), none);
  // Reads and clears the failure in one step. While a first start is still under way the flag is
  // false, and the login just waits for that start.
  if (std::exchange(startFailed_, false)) {
    // If this start throws, sdkStart has already sent sdkInitFail, which ends the waiting routine.
    engine::guarded("Publisher's SDK", [this] { bvsdkAPI->sdkStart(); });
  }
}

engine::Routine BVSDK::LoginOnceStarted() {
  LUA_ROUTINE(LoginOnceStarted);
  // Waits before the first check, not after it. Otherwise a failure left from the last start could
  // end this login at once.
  do co_await engine::nextFrame();
  while (!isInited && !startFailed_);
  if (isInited) {
    bvsdkAPI->loginInit();
  } else {
    TellRules(LuaEventKey::OnLoginFail);
  }
}

void BVSDK::SetUserInfo(int64_t uid, int serverGroup) {
  LUA_METHOD(SetUserInfo, uid, serverGroup);
  // The base class hears of the player even before the SDK has started. For the SDK the order
  // turns round: uid 7 in group 3 goes out as "3", "7".
  SDKBase::SetUserInfo(uid, serverGroup);
  if (isInited) bvsdkAPI->setPlayerServerIDGameID(std::to_string(serverGroup), std::to_string(uid));
}

std::string BVSDK::GetRemotePushToken() {
  LUA_METHOD(GetRemotePushToken);
  return fcmToken_;
}

void BVSDK::LogLevel(int level, int type) {
  LUA_METHOD(LogLevel, level, type);
  if (isInited) bvsdkAPI->logLevel(level, type);
}

void BVSDK::LogCustomEvent(const std::string& key, const std::string& param) {
  LUA_METHOD(LogCustomEvent, key, param);
  if (isInited) bvsdkAPI->logCustomEvent(key, param);
}

void BVSDK::SDKInitSuccess() {
  LUA_METHOD(SDKInitSuccess);
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_SDK_SUCESS);
  // A waiting LoginOnceStarted sees this on a later frame and goes on with loginInit.
  isInited = true;
}

void BVSDK::SDKInitFail() {
  LUA_METHOD(SDKInitFail);
  Logger::LogError("BVSDK INIT FAIL");
  // Makes a waiting login report OnLoginFail, and lets the next Login start the SDK again.
  startFailed_ = true;
}

void BVSDK::LoginInitSuccess() {
  LUA_METHOD(LoginInitSuccess);
  // The second step of the login. Its answer comes to LoginGetUserSuccess or LoginGetUserFail.
  bvsdkAPI->loginGetUser();
}

void BVSDK::LoginInitFail(const std::string& msg) {
  LUA_METHOD(LoginInitFail, msg);
  Logger::Log("BVSDK login fail " + msg + ", retry");
  TellRules(LuaEventKey::OnLoginFail);
}

void BVSDK::LoginGetUserSuccess() {
  LUA_METHOD(LoginGetUserSuccess);
  isLogin_ = true;
  // The flag is false for the user that loginGetUser found, and true after a new or a restored
  // account.
  TellRules(LuaEventKey::OnLoginReturn, {false});
}

void BVSDK::LoginGetUserFail(const std::string& msg) {
  LUA_METHOD(LoginGetUserFail, msg);
  Logger::Log("BVSDK loginGetUserFail: " + msg + ", retry");
  TellRules(LuaEventKey::OnLoginFail);
}

void BVSDK::LoginNewUserSuccess() {
  LUA_METHOD(LoginNewUserSuccess);
  TellRules(LuaEventKey::OnLoginReturn, {true});
}

void BVSDK::LoginNewUserFail(const std::string& msg) {
  LUA_METHOD(LoginNewUserFail, msg);
  Logger::Log("BVSDK loginNewUserFail:" + msg);
}

void BVSDK::LoginRestoreUserSuccess() {
  LUA_METHOD(LoginRestoreUserSuccess);
  // Removed before the rules are told, so that they don't find the list saved before the restore.
  UPlayerPrefs::remove("LoginRoleListInfo");
  TellRules(LuaEventKey::OnLoginReturn, {true});
}

void BVSDK::LoginRestoreUserFail(const std::string& msg) {
  LUA_METHOD(LoginRestoreUserFail, msg);
  Logger::Log("BVSDK loginRestoreUserFail:" + msg);
  TellRulesInTexts(LuaEventKey::OnLoginRestoreFail);
}

void BVSDK::ReceiveATTResultCallback(const std::string& msg) {
  LUA_METHOD(ReceiveATTResultCallback, msg);
  TellRules(LuaEventKey::OnIosAttCB);
}

void BVSDK::OnFcmToken(const std::string& token) {
  LUA_METHOD(OnFcmToken, token);
  // Automatic and manual tokens both end here, and the latest one wins. One that comes before the
  // SDK has started is kept without an event, and GetRemotePushToken still returns it.
  fcmToken_ = token;
  if (isInited) TellRules(LuaEventKey::OnRecDevToken, {token});
}

}  // namespace client
