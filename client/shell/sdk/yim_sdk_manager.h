#pragma once
#include "client/core/singleton.h"

namespace client {

// Chat and voice. There is no service to start or to log out of yet.
class YIMSDKManager : public Singleton<YIMSDKManager> {
 public:
  static Ref<YIMSDKManager> GetInstance();

  void Init();
  void LoginOut();
  BOOST_DESCRIBE_CLASS(YIMSDKManager, (Singleton<YIMSDKManager>), (), (), ())
};

}  // namespace client
