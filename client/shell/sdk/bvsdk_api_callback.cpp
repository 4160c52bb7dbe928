#include "client/shell/sdk/bvsdk_api_callback.h"

#include "client/core/singletons.h"
#include "engine/base/describe.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"

namespace client::Bvsdk {
namespace {

void DetachAll() {
  using namespace boost::describe;
  boost::mp11::mp_for_each<describe_members<BvsdkAPICallback, mod_public | mod_static>>(
      [](auto callback) { callback.pointer->clear(); });
}

}  // namespace

BvsdkAPICallback::BvsdkAPICallback() { LUA_CONSTRUCTOR(BvsdkAPICallback); }

void BvsdkAPICallback::wake() {
  LUA_METHOD(wake);
  if (instance_) {
    engine::Log::error("ERROR: Multiple BVSDK Instance Found");
    engine::destroyNow(object());
    return;
  }
  instance_ = Weak<BvsdkAPICallback>(this);
  engine::keep(object());
  Singletons::Remember(&DetachAll);

  using Self = BvsdkAPICallback;
  const std::pair<const char*, void (Self::*)(const std::string& text)> messages[] = {
      {"sdkInitSuccess", &Self::sdkInitSuccess},
      {"sdkInitFail", &Self::sdkInitFail},
      {"loginInitSuccess", &Self::loginInitSuccess},
      {"loginInitFail", &Self::loginInitFail},
      {"loginGetUserSuccess", &Self::loginGetUserSuccess},
      {"loginGetUserFail", &Self::loginGetUserFail},
      {"loginNewUserSuccess", &Self::loginNewUserSuccess},
      {"loginNewUserFail", &Self::loginNewUserFail},
      {"loginRestoreUserSuccess", &Self::loginRestoreUserSuccess},
      {"loginRestoreUserFail", &Self::loginRestoreUserFail},
      {"logFtueSuccess", &Self::logFtueSuccess},
      {"logFtueFail", &Self::logFtueFail},
      {"logLevelSuccess", &Self::logLevelSuccess},
      {"logLevelFail", &Self::logLevelFail},
      {"logTutorialCompleteSuccess", &Self::logTutorialCompleteSuccess},
      {"logTutorialCompleteFail", &Self::logTutorialCompleteFail},
      {"onAutoFcmToken", &Self::onAutoFcmToken},
      {"onManualFcmToken", &Self::onManualFcmToken},
      {"onManualFcmTokenFail", &Self::onManualFcmTokenFail},
      {"onReceivePush", &Self::onReceivePush},
      {"receiveATTResult", &Self::receiveATTResult},
  };
  for (auto [name, method] : messages) engine::Loop::listen(Ref(this), name, {this, method});
}

void BvsdkAPICallback::sdkInitSuccess(const std::string& text) {
  LUA_METHOD(sdkInitSuccess, text);
  sdkInitSuccessCallback();
}

void BvsdkAPICallback::sdkInitFail(const std::string& text) {
  LUA_METHOD(sdkInitFail, text);
  sdkInitFailCallback();
}

void BvsdkAPICallback::loginInitSuccess(const std::string& text) {
  LUA_METHOD(loginInitSuccess, text);
  loginInitSuccessCallback();
}

void BvsdkAPICallback::loginInitFail(const std::string& text) {
  LUA_METHOD(loginInitFail, text);
  loginInitFailCallback(text);
}

void BvsdkAPICallback::loginGetUserSuccess(const std::string& text) {
  LUA_METHOD(loginGetUserSuccess, text);
  loginGetUserSuccessCallback();
}

void BvsdkAPICallback::loginGetUserFail(const std::string& text) {
  LUA_METHOD(loginGetUserFail, text);
  loginGetUserFailCallback(text);
}

void BvsdkAPICallback::loginNewUserSuccess(const std::string& text) {
  LUA_METHOD(loginNewUserSuccess, text);
  loginNewUserSuccessCallback();
}

void BvsdkAPICallback::loginNewUserFail(const std::string& text) {
  LUA_METHOD(loginNewUserFail, text);
  loginNewUserFailCallback(text);
}

void BvsdkAPICallback::loginRestoreUserSuccess(const std::string& text) {
  LUA_METHOD(loginRestoreUserSuccess, text);
  loginRestoreUserSuccessCallback();
}

void BvsdkAPICallback::loginRestoreUserFail(const std::string& text) {
  LUA_METHOD(loginRestoreUserFail, text);
  loginRestoreUserFailCallback(text);
}

void BvsdkAPICallback::logFtueSuccess(const std::string& text) {
  LUA_METHOD(logFtueSuccess, text);
  logFtueSuccessCallback();
}

void BvsdkAPICallback::logFtueFail(const std::string& text) {
  LUA_METHOD(logFtueFail, text);
  logFtueFailCallback(text);
}

void BvsdkAPICallback::logLevelSuccess(const std::string& text) {
  LUA_METHOD(logLevelSuccess, text);
  logLevelSuccessCallback();
}

void BvsdkAPICallback::logLevelFail(const std::string& text) {
  LUA_METHOD(logLevelFail, text);
  logLevelFailCallback(text);
}

void BvsdkAPICallback::logTutorialCompleteSuccess(const std::string& text) {
  LUA_METHOD(logTutorialCompleteSuccess, text);
  logTutorialCompleteSuccessCallback();
}

void BvsdkAPICallback::logTutorialCompleteFail(const std::string& text) {
  LUA_METHOD(logTutorialCompleteFail, text);
  logTutorialCompleteFailCallback(text);
}

void BvsdkAPICallback::onAutoFcmToken(const std::string& text) {
  LUA_METHOD(onAutoFcmToken, text);
  autoFcmTokenCallback(text);
}

void BvsdkAPICallback::onManualFcmToken(const std::string& text) {
  LUA_METHOD(onManualFcmToken, text);
  manualFcmTokenCallback(text);
}

void BvsdkAPICallback::onManualFcmTokenFail(const std::string& text) {
  LUA_METHOD(onManualFcmTokenFail, text);
  manualFcmTokenFailCallback();
}

void BvsdkAPICallback::onReceivePush(const std::string& text) {
  LUA_METHOD(onReceivePush, text);
  onReceivePushCallback(text);
}

void BvsdkAPICallback::receiveATTResult(const std::string& text) {
  LUA_METHOD(receiveATTResult, text);
  receiveATTResultCallback(text);
}

REGISTER_TYPE(BvsdkAPICallback);

}  // namespace client::Bvsdk
