#pragma once
#include "client/world/scene/preview_camera_helper.h"
#include "engine/scene/physics.h"

namespace client {

// A camera mode over land beside the world, whose size the rules tell. Rays find it by
// invisible ground.
class LevelCameraHelper : public PreviewCameraHelper {
 public:
  static engine::Vec2 Setting(const std::string& name);  // a value of the rules' GlobalConfig

  void LoadCamera() override;
  void Exit() override;
  void CalCameraViewArea() override;
  void Destory() override;
  BOOST_DESCRIBE_CLASS(LevelCameraHelper, (PreviewCameraHelper), (), (), ())

 protected:
  LevelCameraHelper();

  virtual Ref<SceneCameraController> MakeController(const Ref<engine::Camera>& camera) = 0;
  engine::Vec3 PreviewOrigin() override;

  const Weak<engine::BoxCollider> virtualTerrain_;
};

}  // namespace client
