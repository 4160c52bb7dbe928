#pragma once
#include "client/scene/scene_camera_helper.h"

namespace client {

// The camera over the city that the player edits.
class EditorCityCameraController : public SceneCameraController {
 public:
  explicit EditorCityCameraController(const Ref<engine::Camera>& camera);
  BOOST_DESCRIBE_CLASS(EditorCityCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of the city editor.
class EditorCityCameraHelper : public SceneCameraHelper {
 public:
  void LoadCamera() override;
  BOOST_DESCRIBE_CLASS(EditorCityCameraHelper, (SceneCameraHelper), (), (), ())
};

}  // namespace client
