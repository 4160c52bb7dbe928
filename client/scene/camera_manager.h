#pragma once
#include <vector>

#include "client/core/module_manager.h"
#include "engine/graphics/camera.h"

namespace client {

// Knows the cameras of the game.
class CameraManager : public ModuleManager<CameraManager> {
 public:
  // Of the current camera mode; none without one.
  Ref<engine::Camera> GetCurCamera() const;
  // Forgets one of the cameras on which others are stacked.
  void RemoveBaseCamera(const Ref<engine::Camera>& camera);

  std::vector<Weak<engine::Camera>> _baseCameras;
  Weak<engine::Camera> _curCamera;
  BOOST_DESCRIBE_CLASS(CameraManager, (ModuleManager<CameraManager>), (), (), ())
};

}  // namespace client
