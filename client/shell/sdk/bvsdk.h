#pragma once
#include "client/shell/sdk/bvsdk_api.h"
#include "client/shell/sdk/sdk_base.h"
#include "engine/frame/routine.h"

namespace client {

// The publisher's SDK. It starts by itself after Init and then reports to SDKInitSuccess
// or SDKInitFail. A login goes on in steps: loginInit, loginGetUser, and the rules hear
// OnLoginReturn. New and restored accounts are asked for by the rules, on bvsdkAPI.
class BVSDK : public SDKBase {
 public:
  void Init() override;
  std::string GetAppId() override;
  std::optional<std::string> GetAppUid() override;
  std::optional<std::string> GetAppToken() override;
  std::optional<std::string> GetRestoreCode() override;
  void ShowFAQ() override;
  void ShowCustomerService(const std::string& msg) override;
  // Logs the player in. The login waits until the SDK has started. After a start that
  // failed, as without a network, the SDK is started again.
  void Login() override;
  void SetUserInfo(int64_t uid, int serverGroup) override;
  std::string GetRemotePushToken() override;
  void LogLevel(int level, int type) override;
  void LogCustomEvent(const std::string& key, const std::string& param) override;

  // Called with the SDK's answers.
  void SDKInitSuccess();
  void SDKInitFail();
  void LoginInitSuccess();
  void LoginInitFail(const std::string& msg);
  void LoginGetUserSuccess();
  void LoginGetUserFail(const std::string& msg);
  void LoginNewUserSuccess();
  void LoginNewUserFail(const std::string& msg);
  void LoginRestoreUserSuccess();
  void LoginRestoreUserFail(const std::string& msg);
  void ReceiveATTResultCallback(const std::string& msg);
  void OnFcmToken(const std::string& token);

  Weak<Bvsdk::BvsdkAPI> bvsdkAPI;
  BOOST_DESCRIBE_CLASS(BVSDK, (SDKBase), (bvsdkAPI), (), ())

 private:
  void AttachHandlers();
  engine::Routine LoginOnceStarted();

  bool startFailed_ = false;
  bool isLogin_ = false;
  std::string fcmToken_;
};

}  // namespace client
