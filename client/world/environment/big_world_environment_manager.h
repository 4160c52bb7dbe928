#pragma once
#include "client/core/module_manager.h"

namespace client {

// Gives the world's atmosphere its frames: so far its fog and its time of day.
class BigWorldEnvironmentManager : public ModuleManager<BigWorldEnvironmentManager> {
 public:
  // When the map's settings are there.
  void Init();
  void Tick(float deltaTime) override;
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(BigWorldEnvironmentManager, (ModuleManager<BigWorldEnvironmentManager>), (),
                       (), ())
};

}  // namespace client
