#pragma once
#include <vector>

#include "client/core/module_manager.h"
#include "engine/camera.h"

namespace client {

// Knows the cameras of the game.
class CameraManager : public ModuleManager<CameraManager> {
 public:
  // Forgets one of the cameras on which others are stacked.
  void RemoveBaseCamera(const Ref<engine::Camera>& camera);

  std::vector<Weak<engine::Camera>> _baseCameras;
  BOOST_DESCRIBE_CLASS(CameraManager, (ModuleManager<CameraManager>), (), (), ())
};

}  // namespace client
