#pragma once
#include "client/scene/scene_camera_helper.h"

namespace client {

// The camera of a battle of cards. Only a pinch moves it, on a line towards the middle between both
// sides, and only between the heights that the rules allow.
class CardCameraController : public SceneCameraController {
 public:
  explicit CardCameraController(const Ref<engine::Camera>& camera);

  // Sets the line and the limits of a pinch. The camera itself stays where it is.
  void SetCardCamParam(engine::Vec3 centerPos, engine::Vec3 camPos, float minHeight,
                       float maxHeight, float scaleSpeed);
  bool MoveCamera(float deltaTime) override;
  bool CameraMoveScale();

  engine::Vec3 teamCenterPos;  // the middle between both sides
  float _scaleSpeed = 1;
  BOOST_DESCRIBE_CLASS(CardCameraController, (SceneCameraController), (teamCenterPos, _scaleSpeed),
                       (), ())

 private:
  engine::Vec3 direction_{1, 1, 1};
};

// The camera mode of a battle of cards. It tells nobody what it sees.
class CardCameraHelper : public SceneCameraHelper {
 public:
  void LoadCamera() override;
  void Tick(float deltaTime) override;
  // Logs what is missing in the open scenes.
  void CheckFindNull(const std::string& name, const Ref<Object>& obj);
  BOOST_DESCRIBE_CLASS(CardCameraHelper, (SceneCameraHelper), (), (), ())
};

}  // namespace client
