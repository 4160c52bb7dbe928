#pragma once
#include "client/core/module_manager.h"

namespace client {

// Turns touches into moves of the world's camera and of what stands in the world.
class BigWorldInputManager : public ModuleManager<BigWorldInputManager> {
 public:
  // Lets go of what the player is pressing, which is nothing yet.
  void OnApplicationPause(bool isPause);
  BOOST_DESCRIBE_CLASS(BigWorldInputManager, (ModuleManager<BigWorldInputManager>), (), (), ())
};

}  // namespace client
