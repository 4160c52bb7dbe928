#pragma once
#include "client/world/environment/rain_manager.h"

namespace client {

// From high up no drops are seen.
class RainInFar : public RainManager::RainState {
 public:
  BOOST_DESCRIBE_CLASS(RainInFar, (RainManager::RainState), (), (), ())
};

}  // namespace client
