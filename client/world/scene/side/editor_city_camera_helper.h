#pragma once
#include "client/scene/scene_camera_helper.h"
#include "client/scene/side_camera_controller.h"

namespace client {

// The camera over the city that the player edits.
class EditorCityCameraController : public SideCameraController {
 public:
  explicit EditorCityCameraController(const Ref<engine::Camera>& camera);
  BOOST_DESCRIBE_CLASS(EditorCityCameraController, (SideCameraController), (), (), ())
};

// The camera mode of the city editor.
class EditorCityCameraHelper : public SceneCameraHelper {
 public:
  void LoadCamera() override;
  BOOST_DESCRIBE_CLASS(EditorCityCameraHelper, (SceneCameraHelper), (), (), ())
};

}  // namespace client
