#pragma once
#include "client/world/scene/level_camera_helper.h"

namespace client {

// The camera over the endless land, which the rules lay somewhere on the map.
class EndlessCameraController : public SceneCameraController {
 public:
  explicit EndlessCameraController(const Ref<engine::Camera>& camera);

  BOOST_DESCRIBE_CLASS(EndlessCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of the endless land.
class EndlessCameraHelper : public LevelCameraHelper {
 public:
  EndlessCameraHelper();

  // Places the camera right above the position.
  void MoveBigWorldCamera(engine::Vec3 worldPos, bool isInstance, bool isUseDefaultHeight) override;
  void CancelPreview() override;
  BOOST_DESCRIBE_CLASS(EndlessCameraHelper, (LevelCameraHelper), (), (), ())

 protected:
  Ref<SceneCameraController> MakeController(const Ref<engine::Camera>& camera) override;
};

}  // namespace client
