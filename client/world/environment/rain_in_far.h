#pragma once
#include "client/world/environment/rain_manager.h"

namespace client {

// Rain as it is seen from high up: without drops.
class RainInFar : public RainManager::RainState {
 public:
  BOOST_DESCRIBE_CLASS(RainInFar, (RainManager::RainState), (), (), ())
};

}  // namespace client
