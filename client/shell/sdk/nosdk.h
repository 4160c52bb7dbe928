#pragma once
#include "client/shell/sdk/sdk_base.h"

namespace client {

// No publisher: for development, and for builds without one. Every login succeeds at once.
class NOSDK : public SDKBase {
 public:
  void Init() override;
  std::string GetAppId() override;
  std::optional<std::string> GetAppUid() override;
  std::optional<std::string> GetAppToken() override;
  std::optional<std::string> GetRestoreCode() override;
  void ShowFAQ() override;
  void ShowCustomerService(const std::string& msg) override;
  void Login() override;
  BOOST_DESCRIBE_CLASS(NOSDK, (SDKBase), (), (), ())
};

}  // namespace client
