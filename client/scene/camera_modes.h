#pragma once
#include <vector>

#include "client/scene/scene_camera_controller.h"

namespace client {

// Those of all camera modes that were entered: for what must also hold when the player comes back to another mode.
std::vector<Ref<SceneCameraController>> AllCameraControllers();

}  // namespace client
