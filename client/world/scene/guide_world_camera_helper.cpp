/*
 * Runs the tutorial's camera, which stays where it is unless it is sent somewhere or turned around
 * a point. The mode takes camera and light from the scene and creates the controller; it also owns
 * an invisible ground, made in its constructor and destroyed in Destory. A turn is flown by a
 * tween that moves the camera directly, while _needUpdateCamParam stays on so that MoveCamera
 * keeps reporting the change until the end.
 */
#include "client/world/scene/guide_world_camera_helper.h"

#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "client/world/scene/invisible_ground.h"
#include "client/world/scene/scene_part.h"
#include "engine/motion/tween.h"

namespace client {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

// Controller of the tutorial's camera

GuideWorldCameraController::GuideWorldCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR(GuideWorldCameraController, camera);
  _viewArea = {-1e5f, -1e5f, 2e5f, 2e5f};  // the camera may go everywhere
}

void GuideWorldCameraController::UpdateCameraParams() {
  LUA_METHOD(UpdateCameraParams);
  _needUpdateCamParam = false;
  OnCameraParamChange();
}

// Up and down the camera goes along its view.
float GuideWorldCameraController::UpdateCameraHeight(Vec3& targetPos) {
  LUA_METHOD(UpdateCameraHeight, targetPos);
  constexpr float flat = -0.1f;  // above this the camera sees the horizon, and hardly any ground
  Vec3 here = Place()->localPosition(), view = Place()->forward();
  float way = targetPos.y - here.y;
  // Slides along the view to the wanted height and overwrites x and z of the target. From {0, 10,
  // 0} with view {0, -0.6, 0.8} to height 4, way is -6, the distance is 10 and the target becomes
  // {0, 4, 8}. The limit also keeps the division away from 0.
  if (way != 0 && view.y < flat) targetPos = here + view * (way / view.y);
  return 0;
}

bool GuideWorldCameraController::MoveCamera(float deltaTime) {
  LUA_METHOD(MoveCamera, deltaTime);
  // _isMoving2Pos alone lets the base move the camera, whereas IsSent counts only while
  // isTapScreen is false.
  bool isSent = _isMoving2Pos || (IsSent() && !UInput::Instance()->isTapScreen());
  if (isSent) return SceneCameraController::MoveCamera(deltaTime);
  if (_needUpdateCamParam) OnCameraParamChange();
  GameSettings::BigWorldHighFrameRate(true, false);
  return true;
}

void GuideWorldCameraController::SetCameraRotateAround(Vec3 center, Vec3 axis, float angle,
                                                       float duration,
                                                       const Delegate<void()>& finishCb) {
  LUA_METHOD(SetCameraRotateAround, center, axis, angle, duration, finishCb);
  Ref<Transform> place = Place();
  if (!place) return;
  _needUpdateCamParam = true;
  // Shared because the tween's getter and setter both need the angle reached, and both outlive
  // this call.
  auto turned = std::make_shared<float>(0.0f);
  // The turn ends with the camera mode, which may come back before the time is over.
  auto turn = [=, self = Weak<GuideWorldCameraController>(this), from = place->position() - center,
               first = place->rotation()](const float& degrees) {
    *turned = degrees;
    if (!self || !self->Place()) return;
    // Each step turns the starting offset and rotation by the whole angle so far, not the last
    // step by a little more, so rounding errors don't add up.
    Quat way = engine::angleAxis(degrees, axis);
    self->Place()->setPosition(center + way * from);
    self->Place()->setRotation(way * first);
  };
  // Linear easing keeps the speed even: after half the duration, half the angle is reached.
  Fly(engine::tweenTo<float>([turned] { return *turned; }, turn, angle, duration)
          ->ease(engine::Ease::Linear)
          ->owner(place),
      {this, [this, finishCb] {
         // Cleared before the callback, because that may start another turn, which needs the flag
         // on.
         _needUpdateCamParam = false;
         finishCb();
       }});
}

// Camera mode of the tutorial's world

GuideWorldCameraHelper::GuideWorldCameraHelper() {
  LUA_CONSTRUCTOR(GuideWorldCameraHelper);
  Ref<engine::SceneObject> ground = InvisibleGround("GuideVirtualTerrain")->object();
  // Turned by 90 degrees about x, the box's local x-y face lies level, so its local x and y span
  // the ground.
  ground->transform()->setEulerAngles({-90, 0, 0});
  virtualTerrain_ = ground;
}

void GuideWorldCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  camera_ = ScenePart<engine::Camera>("Camera_0001_map");
  directLight_ = ScenePart<engine::Light>("MainLight_0001_map");
  // Needs camera_, and comes before the base's LoadCamera so that this finds camera, light and
  // controller set.
  cameraController_ = New<GuideWorldCameraController>(camera_);
  SceneCameraHelper::LoadCamera();
}

void GuideWorldCameraHelper::CalCameraViewArea() { LUA_METHOD(CalCameraViewArea); }

void GuideWorldCameraHelper::Destory() {
  LUA_METHOD(Destory);
  SceneCameraHelper::Destory();
  // The ground isn't tied to a scene, so without this it would outlast the mode.
  engine::destroy(virtualTerrain_.lock());
}

REGISTER_CAMERA_MODE(GUIDEWORLD, GuideWorldCameraHelper);

}  // namespace client
