#pragma once
#include "client/core/singleton.h"

namespace client {

// Local notifications. None are shown yet, so there are none to clear at the start and on return.
class PushManager : public Singleton<PushManager> {
 public:
  void Start();
  void OnApplicationPause(bool pause);
  BOOST_DESCRIBE_CLASS(PushManager, (Singleton<PushManager>), (), (), ())
};

}  // namespace client
