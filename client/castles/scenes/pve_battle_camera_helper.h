#pragma once
#include "client/scene/scene_camera_helper.h"
#include "engine/scene/physics.h"

namespace client {

// The camera over the map of a level.
class PVEBattleCameraController : public SceneCameraController {
 public:
  explicit PVEBattleCameraController(const Ref<engine::Camera>& camera);
  BOOST_DESCRIBE_CLASS(PVEBattleCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of a battle on a level's map. Invisible ground for rays follows its view.
class PVEBattleCameraHelper : public SceneCameraHelper {
 public:
  PVEBattleCameraHelper();

  void LoadCamera() override;
  void CalCameraViewArea() override;
  void Destory() override;
  BOOST_DESCRIBE_CLASS(PVEBattleCameraHelper, (SceneCameraHelper), (), (), ())

 private:
  Weak<engine::BoxCollider> virtualTerrainBox_;
};

}  // namespace client
