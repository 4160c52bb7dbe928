/*
 * Turns the SDK's named messages into calls of static callback lists. Each PASS_ON line defines
 * one method and, while static variables are initialised, enters its name and pointer in
 * Messages(). When the component wakes, it walks that table and listens for each name, so the
 * table must be complete by then.
 */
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
  // Finds the lists through the class's description. A new public static list is emptied too once
  // it is described, and a described static member without clear() would not compile.
  boost::mp11::mp_for_each<describe_members<BvsdkAPICallback, mod_public | mod_static>>(
      [](auto callback) { callback.pointer->clear(); });
}

using Message = std::pair<const char*, void (BvsdkAPICallback::*)(const std::string& text)>;
std::vector<Message>& Messages() {
  // Lives inside the function so that it exists when the first PASS_ON initialiser adds to it.
  static std::vector<Message> all;
  return all;
}

// Calls the callbacks. The text is dropped where they take none.
void Tell(DelegateList<void()>& callbacks, const std::string&) { callbacks(); }
// The list's type picks the overload at compile time.
void Tell(DelegateList<void(const std::string&)>& callbacks, const std::string& text) {
  callbacks(text);
}

// Defines the method that hears the message of this name, and hands it to the callbacks.
#define PASS_ON(message, callbacks)                         \
  void BvsdkAPICallback::message(const std::string& text) { \
    LUA_METHOD(message, text);                              \
    Tell(callbacks, text);                                  \
  }                                                         \
  [[maybe_unused]] static const bool message##Heard =       \
      (Messages().emplace_back(#message, &BvsdkAPICallback::message), true)

}  // namespace

BvsdkAPICallback::BvsdkAPICallback() { LUA_CONSTRUCTOR(BvsdkAPICallback); }

void BvsdkAPICallback::wake() {
  LUA_METHOD(wake);
  // Leaves before the listening below, so a second component can't make messages count twice.
  if (instance_) {
    engine::Log::error("ERROR: Multiple BVSDK Instance Found");
    engine::destroyNow(object());
    return;
  }
  instance_ = Weak<BvsdkAPICallback>(this);
  engine::keep(object());
  // The lists are static and outlive this component, so emptying them is left to Singletons.
  Singletons::Remember(&DetachAll);

  for (auto [name, method] : Messages()) engine::Loop::listen(Ref(this), name, {this, method});
}

PASS_ON(sdkInitSuccess, sdkInitSuccessCallback);
// Also sent by BvsdkAPI::sdkStart itself when the call into Java throws.
PASS_ON(sdkInitFail, sdkInitFailCallback);
PASS_ON(loginInitSuccess, loginInitSuccessCallback);
PASS_ON(loginInitFail, loginInitFailCallback);
PASS_ON(loginGetUserSuccess, loginGetUserSuccessCallback);
PASS_ON(loginGetUserFail, loginGetUserFailCallback);
PASS_ON(loginNewUserSuccess, loginNewUserSuccessCallback);
PASS_ON(loginNewUserFail, loginNewUserFailCallback);
PASS_ON(loginRestoreUserSuccess, loginRestoreUserSuccessCallback);
PASS_ON(loginRestoreUserFail, loginRestoreUserFailCallback);
PASS_ON(logFtueSuccess, logFtueSuccessCallback);
PASS_ON(logFtueFail, logFtueFailCallback);
PASS_ON(logLevelSuccess, logLevelSuccessCallback);
PASS_ON(logLevelFail, logLevelFailCallback);
PASS_ON(logTutorialCompleteSuccess, logTutorialCompleteSuccessCallback);
PASS_ON(logTutorialCompleteFail, logTutorialCompleteFailCallback);
// The name on the left is the message's exact text as well as the method's, so renaming it changes
// what is listened for.
PASS_ON(onAutoFcmToken, autoFcmTokenCallback);
PASS_ON(onManualFcmToken, manualFcmTokenCallback);
PASS_ON(onManualFcmTokenFail, manualFcmTokenFailCallback);
PASS_ON(onReceivePush, onReceivePushCallback);
PASS_ON(receiveATTResult, receiveATTResultCallback);

REGISTER_TYPE(BvsdkAPICallback);

}  // namespace client::Bvsdk
