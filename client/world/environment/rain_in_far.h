#pragma once
#include "client/world/environment/rain_manager.h"

namespace client {

// From high up no drops are seen.
class RainInFar : public RainManager::RainState {
 public:
  void Enter(const Ref<RainManager>& rain) override;
  void Exit(const Ref<RainManager>& rain) override;
  void Tick(const Ref<RainManager>& rain, float deltaTime) override;
  BOOST_DESCRIBE_CLASS(RainInFar, (RainManager::RainState), (), (), ())
};

}  // namespace client
