#pragma once
#include "client/core/object.h"

namespace client {

// Local notifications. None are shown yet, so there are none to clear at the start and on return.
class PushManager : public Object {
 public:
  static Ref<PushManager> Instance();

  void Start();
  void OnApplicationPause(bool pause);
  BOOST_DESCRIBE_CLASS(PushManager, (Object), (), (), ())
};

}  // namespace client
