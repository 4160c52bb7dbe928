#pragma once
#include "client/core/module_manager.h"

namespace client {

// Starts, drives and ends what lies in the world's air, in a fixed order: clouds, rain, fog
// and the time of day. None of them is a module of the game itself. There is weather only from
// high quality on.
class BigWorldEnvironmentManager : public ModuleManager<BigWorldEnvironmentManager> {
 public:
  // To be called when the world's settings and its camera are there.
  void Init();
  void Tick(float deltaTime) override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;  // the weather is kept for the next world
  BOOST_DESCRIBE_CLASS(BigWorldEnvironmentManager, (ModuleManager<BigWorldEnvironmentManager>), (),
                       (), ())
};

}  // namespace client
