#pragma once
#include "client/shell/sdk/sdk_base.h"

namespace client {

// No publisher: for development, and for builds without one.
class NOSDK : public SDKBase {
 public:
  void Init() override;
  std::string GetAppId() override;
  std::string GetAppUid() override;
  BOOST_DESCRIBE_CLASS(NOSDK, (SDKBase), (), (), ())
};

}  // namespace client
