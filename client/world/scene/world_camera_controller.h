#pragma once
#include "client/scene/scene_camera_controller.h"

namespace client {

// The world map's camera: how low it may go depends on what lies below it.
class WorldCameraController : public SceneCameraController {
 public:
  explicit WorldCameraController(const Ref<engine::Camera>& camera);
  // The world's controller, also while another mode is on.
  static Ref<WorldCameraController> OfWorld();

  float UpdateCameraHeight(engine::Vec3& targetPos) override;
  void SetCameraParamsChange(bool scaleCamera) override;
  void FireCameraEvent() override;

  void SetCamHeightRangeLimit(bool shouldLimit, float min, float max);
  // Both limit where the camera may go: to the tutorial's part of the map, and to all of it.
  void SetCameraGuideViewArea();
  void RestoreCameraViewArea();
  BOOST_DESCRIBE_CLASS(WorldCameraController, (SceneCameraController), (), (), ())

 private:
  float outCityCamHeight_ = 0;
  bool needLimitCamHeight_ = false;
  float camLimitHeightMin_ = 0, camLimitHeightMax_ = 0;
  float camLimitFogHeightMin_ = 20;
  bool firstReachLimitHeight_ = true;  // the next touch of a limit is told
  bool leaveCastle_ = false;
  int limitReached_ = 0;  // the limit that was reached, -1 or 1, until it is told
  bool needSendLod_ = false;
  float toldHeight_ = 0;
  bool guideLimitCameraArea_ = false;
};

}  // namespace client
