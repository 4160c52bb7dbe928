/*
 * Connects the publisher's SDK with the client's code. The handlers take what the SDK sends, one
 * text for each event, and the static delegate lists are where other code attaches to hear of it.
 * Because the lists are static, they belong to the class and not to a component: code can attach
 * before a component exists, and what it attached stays in the list after the component is gone.
 * Whoever attaches an object with a shorter life must therefore detach it again.
 */
#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::Bvsdk {

// The answers of the publisher's SDK. They arrive as texts sent by name to the scene
// object "BvsdkAPI", and each goes on to whoever has attached a callback.
class BvsdkAPICallback : public engine::Component {
 public:
  using Told = DelegateList<void()>;
  using ToldText = DelegateList<void(const std::string& text)>;

  BvsdkAPICallback();

  // A list of type Told has no parameter, so its listeners learn that the event came but nothing
  // of the text that came with it.
  static inline Told sdkInitSuccessCallback;
  // Unlike the failures of login and logging, this one reaches its listeners without a text; so
  // does manualFcmTokenFailCallback.
  static inline Told sdkInitFailCallback;
  static inline Told loginInitSuccessCallback;
  static inline ToldText loginInitFailCallback;
  static inline Told loginGetUserSuccessCallback;
  static inline ToldText loginGetUserFailCallback;
  static inline Told loginNewUserSuccessCallback;
  static inline ToldText loginNewUserFailCallback;
  static inline Told loginRestoreUserSuccessCallback;
  static inline ToldText loginRestoreUserFailCallback;
  static inline Told logFtueSuccessCallback;
  static inline ToldText logFtueFailCallback;
  static inline Told logLevelSuccessCallback;
  static inline ToldText logLevelFailCallback;
  static inline Told logTutorialCompleteSuccessCallback;
  static inline ToldText logTutorialCompleteFailCallback;
  static inline ToldText autoFcmTokenCallback;
  static inline ToldText manualFcmTokenCallback;
  static inline Told manualFcmTokenFailCallback;
  static inline ToldText onReceivePushCallback;
  static inline ToldText receiveATTResultCallback;

  // The SDK's texts are heard under these names.
  void sdkInitSuccess(const std::string& text);
  // The handlers share one signature, with a text even for events whose list takes none, because a
  // message sent by name carries one text. Renaming a handler means renaming it for the sender
  // too.
  void sdkInitFail(const std::string& text);
  void loginInitSuccess(const std::string& text);
  void loginInitFail(const std::string& text);
  void loginGetUserSuccess(const std::string& text);
  void loginGetUserFail(const std::string& text);
  void loginNewUserSuccess(const std::string& text);
  void loginNewUserFail(const std::string& text);
  void loginRestoreUserSuccess(const std::string& text);
  void loginRestoreUserFail(const std::string& text);
  void logFtueSuccess(const std::string& text);
  void logFtueFail(const std::string& text);
  void logLevelSuccess(const std::string& text);
  void logLevelFail(const std::string& text);
  void logTutorialCompleteSuccess(const std::string& text);
  void logTutorialCompleteFail(const std::string& text);
  void onAutoFcmToken(const std::string& text);
  void onManualFcmToken(const std::string& text);
  void onManualFcmTokenFail(const std::string& text);
  void onReceivePush(const std::string& text);
  void receiveATTResult(const std::string& text);
  BOOST_DESCRIBE_CLASS(BvsdkAPICallback, (engine::Component),
                       (sdkInitSuccessCallback, sdkInitFailCallback, loginInitSuccessCallback,
                        loginInitFailCallback, loginGetUserSuccessCallback,
                        loginGetUserFailCallback, loginNewUserSuccessCallback,
                        loginNewUserFailCallback, loginRestoreUserSuccessCallback,
                        loginRestoreUserFailCallback, logFtueSuccessCallback, logFtueFailCallback,
                        logLevelSuccessCallback, logLevelFailCallback,
                        logTutorialCompleteSuccessCallback, logTutorialCompleteFailCallback,
                        autoFcmTokenCallback, manualFcmTokenCallback, manualFcmTokenFailCallback,
                        onReceivePushCallback, receiveATTResultCallback),
                       (), ())

 protected:
  void wake() override;

 private:
  // Weak, so that this reference doesn't keep the component alive; it has to be checked before
  // use.
  static inline Weak<BvsdkAPICallback> instance_;
};

}  // namespace client::Bvsdk
