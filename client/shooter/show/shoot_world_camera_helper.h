#pragma once
#include "client/scene/scene_camera_helper.h"

namespace client::Vorn::ShootingGame {

// Controls the shooting game's camera, which no finger moves.
class ShootWorldCameraController : public SceneCameraController {
 public:
  explicit ShootWorldCameraController(const Ref<engine::Camera>& camera);
  bool MoveCamera(float deltaTime) override;
  void UpdateCameraParams() override;
  BOOST_DESCRIBE_CLASS(ShootWorldCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of the shooting game: uses "CameraParent/Main Camera" of the open scene, and
// reports no view area.
class ShootWorldCameraHelper : public SceneCameraHelper {
 public:
  ShootWorldCameraHelper();
  void LoadCamera() override;
  void Enter() override;
  void Tick(float deltaTime) override;
  void CalCameraViewArea() override;
  BOOST_DESCRIBE_CLASS(ShootWorldCameraHelper, (SceneCameraHelper), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
