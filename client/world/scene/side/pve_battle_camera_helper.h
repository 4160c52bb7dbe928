#pragma once
#include "client/world/scene/level_camera_helper.h"

namespace client {

// The camera over the map of a level.
class PVEBattleCameraController : public SceneCameraController {
 public:
  explicit PVEBattleCameraController(const Ref<engine::Camera>& camera);
  BOOST_DESCRIBE_CLASS(PVEBattleCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of a battle on a level's map. Its invisible ground follows the view, far below.
class PVEBattleCameraHelper : public LevelCameraHelper {
 public:
  PVEBattleCameraHelper();

  void CalCameraViewArea() override;
  BOOST_DESCRIBE_CLASS(PVEBattleCameraHelper, (LevelCameraHelper), (), (), ())

 protected:
  Ref<SceneCameraController> MakeController(const Ref<engine::Camera>& camera) override;
};

}  // namespace client
