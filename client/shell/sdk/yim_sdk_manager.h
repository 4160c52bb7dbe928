#pragma once
#include "client/core/object.h"

namespace client {

// Chat and voice. There is no service to start or to log out of yet.
class YIMSDKManager : public Object {
 public:
  static Ref<YIMSDKManager> GetInstance();

  void Init();
  void LoginOut();
  BOOST_DESCRIBE_CLASS(YIMSDKManager, (Object), (), (), ())
};

}  // namespace client
