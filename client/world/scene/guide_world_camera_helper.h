#pragma once
#include "client/scene/scene_camera_helper.h"
#include "engine/scene/scene_object.h"

namespace client {

// The camera of the tutorial's world. No finger moves it. From any height it looks as its scene has
// placed it, or the rules have turned it.
class GuideWorldCameraController : public SceneCameraController {
 public:
  explicit GuideWorldCameraController(const Ref<engine::Camera>& camera);

  bool MoveCamera(float deltaTime) override;
  void UpdateCameraParams() override;
  float UpdateCameraHeight(engine::Vec3& targetPos) override;
  void SetCameraRotateAround(engine::Vec3 center, engine::Vec3 axis, float angle, float duration,
                             const Delegate<void()>& finishCb);
  BOOST_DESCRIBE_CLASS(GuideWorldCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of the tutorial's world. Its view port stays empty.
class GuideWorldCameraHelper : public SceneCameraHelper {
 public:
  GuideWorldCameraHelper();

  void LoadCamera() override;
  void CalCameraViewArea() override;
  void Destory() override;
  BOOST_DESCRIBE_CLASS(GuideWorldCameraHelper, (SceneCameraHelper), (), (), ())

 private:
  Weak<engine::SceneObject> virtualTerrain_;  // invisible ground for rays
};

}  // namespace client
