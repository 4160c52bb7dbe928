#pragma once
#include "client/world/scene/preview_camera_helper.h"
#include "engine/scene/scene_object.h"

namespace client {

// The camera over the endless land, which the rules lay somewhere on the map.
class EndlessCameraController : public SceneCameraController {
 public:
  explicit EndlessCameraController(const Ref<engine::Camera>& camera);

  void FireCameraEvent() override;  // there is nothing to tell
  BOOST_DESCRIBE_CLASS(EndlessCameraController, (SceneCameraController), (), (), ())
};

// The camera mode of the endless land.
class EndlessCameraHelper : public PreviewCameraHelper {
 public:
  EndlessCameraHelper();

  void LoadCamera() override;
  void Exit() override;
  void CalCameraViewArea() override;
  void MoveBigWorldCamera(engine::Vec3 worldPos, bool isInstance,
                          bool isUseDefaultHeight) override;  // right above the position
  void CancelPreview() override;
  void Destory() override;
  BOOST_DESCRIBE_CLASS(EndlessCameraHelper, (PreviewCameraHelper), (), (), ())

 protected:
  engine::Vec3 PreviewOrigin() override;

 private:
  Weak<engine::SceneObject> virtualTerrain_;  // invisible ground for rays
};

}  // namespace client
