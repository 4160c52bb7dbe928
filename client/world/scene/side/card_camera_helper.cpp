/*
 * Moves a camera along one line as the player pinches. LoadCamera finds the scene's camera, or
 * logs the open scenes, and makes the controller; SetCardCamParam gives that the line and the
 * limits. In MoveCamera a locked camera stands still, a running move to a place is left to the
 * base class, and otherwise CameraMoveScale turns the pinch into a step that is cut off at the
 * limits.
 */
#include "client/world/scene/side/card_camera_helper.h"

#include <algorithm>

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/screen_fit.h"
#include "client/world/scene/scene_part.h"
#include "engine/frame/loop.h"

namespace client {

using engine::Scenes;
using engine::Transform;
using engine::Vec3;

namespace {

// Units that the camera moves for each one of UInput.scaleValue, on a screen as high as the game
// was designed for.
constexpr float pinchStep = 0.03f;

std::string DescribeScene(int scene) {
  std::vector<Ref<engine::SceneObject>> roots = Scenes::roots(scene);
  std::string names;
  for (const Ref<engine::SceneObject>& root : roots) names += root->name() + ",";
  return "[场景]" + Scenes::name(scene) + "," + (Scenes::loaded(scene) ? "True" : "False") + "," +
         Scenes::name(Scenes::active()) + " ," + std::to_string(roots.size()) + "," + names + "\n";
}

}  // namespace

// Controller of the cards' camera

CardCameraController::CardCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera, {5, 10}, {8, 30}, 8) {
  LUA_CONSTRUCTOR(CardCameraController, camera);
  _viewArea = {-1e5f, -1e5f, 2e5f, 2e5f};  // the camera may go everywhere
}

void CardCameraController::SetCardCamParam(Vec3 centerPos, Vec3 camPos, float minHeight,
                                           float maxHeight, float scaleSpeed) {
  LUA_METHOD(SetCardCamParam, centerPos, camPos, minHeight, maxHeight, scaleSpeed);
  MinCameraHeight = minHeight;
  MaxCameraHeight = maxHeight;
  teamCenterPos = centerPos;
  _scaleSpeed = scaleSpeed;
  // It points from the camera to the middle, so for a camera above the middle y is negative, and a
  // positive way leads down and closer.
  direction_ = engine::normalized(centerPos - camPos);
}

bool CardCameraController::MoveCamera(float deltaTime) {
  LUA_METHOD(MoveCamera, deltaTime);
  if (LockCamPos) return false;
  return _isMoving2Pos ? SceneCameraController::MoveCamera(deltaTime) : CameraMoveScale();
}

bool CardCameraController::CameraMoveScale() {
  LUA_METHOD(CameraMoveScale);
  Ref<Transform> place = Place();
  if (!place) return false;
  GameUtility::UpdateScreenCenterToTerrainPos(Cam());
  Ref<UInput> fingers = UInput::Instance();
  if (!fingers->isInputScale() || FreezeCamMove) return false;
  _smoothVelocity = _inertiaSpeed = {};
  const Vec3 from = place->localPosition();
  // On a screen twice as high as the design this is 0.5, so twice the scaleValue makes the same
  // step there.
  const float pixel = ScreenFit::DevelopHeigh / static_cast<float>(GameSettings::GetScreenHeight());
  float way = fingers->scaleValue * pixel * pinchStep * _scaleSpeed;
  // However long a pinch's step is, it leads to the limit.
  const float height = std::clamp(from.y + direction_.y * way, std::min(from.y, MinCameraHeight),
                                  std::max(from.y, MaxCameraHeight));
  // The way is shortened to what the height allows. From y 11 with direction_.y at -0.8, a way of
  // 5 would lead to 7; a minimum of 10 cuts it to 1.25.
  way = engine::divide(height - from.y, direction_.y, way);
  place->setLocalPosition(from + direction_ * way);
  return way != 0;
}

// Camera mode of a battle of cards

void CardCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  // Static, so a later LoadCamera can find the same camera even from a new helper.
  static auto& own = engine::Loop::untilEnd<Weak<engine::SceneObject>>();
  Ref<engine::SceneObject> camera = SideSceneCamera(own);
  Ref<Transform> place = camera ? camera->transform() : none;
  CheckFindNull("CameraParent/Main Camera", place);
  if (place) {
    // With the parent at the origin and unturned, the local position that CameraMoveScale sets
    // runs along the world's axes.
    place->parent()->setPosition({});
    place->parent()->setEulerAngles({});
  }
  if (place) {
    camera_ = place->object()->get<engine::Camera>();
    place->object()->setActive(true);
  }
  cameraController_ = New<CardCameraController>(camera_);
  SceneCameraHelper::LoadCamera();
}

void CardCameraHelper::Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }

void CardCameraHelper::CheckFindNull(const std::string& name, const Ref<Object>& obj) {
  LUA_METHOD(CheckFindNull, name, obj);
  if (obj) return;
  std::string text = "[CardCamera]物体：" + name + " ,";
  for (int scene : Scenes::all()) text += DescribeScene(scene);
  Logger::LogError(text, {});
}

REGISTER_CAMERA_MODE(Card, CardCameraHelper);

}  // namespace client
