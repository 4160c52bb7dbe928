#pragma once
#include <optional>
#include <string>

#include "client/core/object.h"

namespace client {

// How the client reaches a publisher's services. Account texts are none until they are known.
class SDKBase : public Object {
 public:
  virtual void Init() = 0;

  virtual std::string GetAppId() = 0;
  virtual std::optional<std::string> GetAppUid() = 0;  // the publisher's account
  virtual std::optional<std::string> GetAppToken() = 0;
  virtual std::optional<std::string> GetRestoreCode() = 0;

  virtual void VisitWeb(const std::string& url);
  virtual void ShowFAQ() = 0;
  virtual void ShowCustomerService(const std::string& msg) = 0;

  // Logs the player in. The rules hear how it went: OnLoginReturn, with whether the
  // account is a new one, or OnLoginFail.
  virtual void Login() = 0;
  // Tells who plays, once the server has told that.
  virtual void SetUserInfo(int64_t uid, int serverGroup);
  int64_t GetUserUid();
  virtual std::string GetRemotePushToken();

  virtual void LogLevel(int level, int type);
  virtual void LogCustomEvent(const std::string& key, const std::string& param);

  bool isInited = false;
  BOOST_DESCRIBE_CLASS(SDKBase, (Object), (isInited), (), ())

 private:
  int64_t playerUid_ = 0;
};

}  // namespace client
