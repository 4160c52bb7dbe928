#pragma once
#include <array>

#include "client/core/module_manager.h"
#include "client/world/scene/ievent_cast_handler.h"

namespace client {

// Turns touches into moves of the world's camera and of what stands in the world.
class BigWorldInputManager : public ModuleManager<BigWorldInputManager> {
 public:
  void End() override;

  // Who finds what a finger touches, in the city and in the world: each goes by its place there. -1 leaves
  // a list alone, and one that stands in a list already stays where it is.
  void RegisterEventModule(const Ref<IEventCastHandler>& module, int cityIndex, int worldIndex);

  // One step of the camera towards the finger, which drags something at the screen's edge.
  void MoveCamraToDir(float deltaTime);

  // Lets go of what the player is pressing, which is nothing yet.
  void OnApplicationPause(bool isPause);
  BOOST_DESCRIBE_CLASS(BigWorldInputManager, (ModuleManager<BigWorldInputManager>), (), (), ())

 private:
  std::array<Weak<IEventCastHandler>, 3> cityHandlers_;
  std::array<Weak<IEventCastHandler>, 2> worldHandlers_;
};

}  // namespace client
