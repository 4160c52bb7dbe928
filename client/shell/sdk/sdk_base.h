#pragma once
#include "client/core/object.h"

namespace client {

// How the client reaches a publisher's services.
class SDKBase : public Object {
 public:
  virtual void Init() = 0;
  virtual std::string GetAppId() = 0;
  virtual std::string GetAppUid() = 0;

  bool isInited = false;
  BOOST_DESCRIBE_CLASS(SDKBase, (Object), (isInited), (), ())
};

}  // namespace client
