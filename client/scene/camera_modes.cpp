/*
 * Gathers the camera controllers by asking the camera manager for the helper of each mode, in the
 * order of the enumeration.
 */
#include "client/scene/camera_modes.h"

#include "client/scene/camera_manager.h"

namespace client {

std::vector<Ref<SceneCameraController>> AllCameraControllers() {
  std::vector<Ref<SceneCameraController>> all;
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  if (!cameras) return all;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<CamEnum>>([&](auto mode) {
    Ref<SceneCameraHelper> helper = cameras->GetSceneCameraInfo(mode.value);
    Ref<SceneCameraController> controller = helper ? helper->GameCameraController() : none;
    // Modes without a helper or controller are left out, so callers find no null entries.
    if (controller) all.push_back(controller);
  });
  return all;
}

}  // namespace client
