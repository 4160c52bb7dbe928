// The state of a camera and the rules of its height.
#include "client/scene/scene_camera_controller.h"

#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/device/prefs.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Camera;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

// Key of the player's choice in the device's preferences: the constructor reads it, and the setter
// of CanShakeCam writes it.
constexpr const char* shakeKey = "CanShakeCam";
constexpr engine::Plane ground{Vec3::up, 0};
constexpr float spare = 0.05f;  // least distance of the near plane from the ground

}  // namespace

// The map configuration is copied into fields here, so a later change there doesn't reach a
// controller that already exists. The height limits are still 0 at this point and have to be set
// before UpdateCameraParams derives a rate from them.
SceneCameraController::SceneCameraController(const Ref<Camera>& camera) {
  LUA_CONSTRUCTOR(SceneCameraController, camera);
  Cam(camera);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  minScaleSpeed_ = map->CamMinScaleSpeed;
  maxScaleSpeed_ = map->CamMaxScaleSpeed;
  staticScaleSpeed_ = map->CamStaticScaleSpeed;
  bigWorldCityHeight_ = map->BigWorldCityHeight;
  cameraCtrlHeight_ = map->CameraCtrlHeight;
  bottomSpringSpeed_ = map->CamBottomSpringSpeed;
  // MinRotaion still has its default of 46 here, because the body of a subclass's constructor runs
  // later. The result is the tangent of 44 degrees, about 0.966, and setting another tilt
  // afterwards doesn't change it.
  camTanValue_ = std::tan(Radians(90 - MinRotaion));
  // Without a stored choice the default of 1 allows shakes; a stored number other than 1 forbids
  // them.
  canShakeCam_ = engine::Prefs::getInt(shakeKey, 1) == 1;
}

// The other constructor runs first and takes both scale speeds from the map, so they have to be
// replaced in the body. The tilt limits keep their defaults, both 46, so the height doesn't alter
// the tilt until somebody sets them.
SceneCameraController::SceneCameraController(const Ref<Camera>& camera, Vec2 heights, Vec2 fovs,
                                             float spring)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR_N(2, SceneCameraController, camera, heights, fovs, spring);
  MinCameraHeight = heights.x;
  MaxCameraHeight = heights.y;
  MinFov = fovs.x;
  MaxFov = fovs.y;
  springLength = spring;
  minScaleSpeed_ = 0.01f;
  maxScaleSpeed_ = 0.4f;
  GameUtility::UpdateScreenCenterToTerrainPos(camera);
}

Ref<Camera> SceneCameraController::Cam() const { LUA_GET(Cam, camera_); }
void SceneCameraController::Cam(const Ref<Camera>& camera) {
  LUA_SET(Cam, camera);
  camera_ = camera;
}
// The camera is held weakly, so callers must be ready for none after it has been destroyed or
// after Cam(none).
Ref<Transform> SceneCameraController::Place() const {
  LUA_METHOD(Place);
  return camera_ ? camera_->transform() : none;
}

bool SceneCameraController::CanShakeCam() const { LUA_GET(CanShakeCam, canShakeCam_); }
void SceneCameraController::CanShakeCam(bool can) {
  LUA_SET(CanShakeCam, can);
  canShakeCam_ = can;
  engine::Prefs::setInt(shakeKey, can);
}

// How the height decides field of view and tilt.

float SceneCameraController::GetRatByHeight(float height) const {
  LUA_METHOD(GetRatByHeight, height);
  return engine::inverseLerp(MinCameraHeight, MaxCameraHeight, height);
}

// Without a camera of its own the controller logs an error and measures the main camera instead,
// or answers 0 if there is none either.
float SceneCameraController::GetCurrRat() const {
  LUA_METHOD(GetCurrRat);
  if (Ref<Transform> place = Place()) return GetRatByHeight(place->localPosition().y);
  Ref<Camera> main = Camera::main();
  std::string found = main ? "current mainCamera:" + main->name() : "there are not mainCamera";
  Logger::LogError("SceneCameraController.GetCurrRat cam == null, " + found, {});
  return main ? GetRatByHeight(main->transform()->localPosition().y) : 0;
}

// With the default limits of 4 and 30 degrees, a rate of 0.5 gives 17 degrees.
float SceneCameraController::GetFovByRate(float rate) const {
  LUA_METHOD(GetFovByRate, rate);
  return engine::lerp(MinFov, MaxFov, rate);
}
float SceneCameraController::GetRotateByRate(float rate) const {
  LUA_METHOD(GetRotateByRate, rate);
  return engine::lerp(MinRotaion, MaxRotation, rate);
}

// Field of view and tilt are set before the ground test, because IntersectPlane reads both from
// the camera. The callback comes last, so that its listener measures the finished state; it is
// called even without a camera.
void SceneCameraController::UpdateCameraParams() {
  LUA_METHOD(UpdateCameraParams);
  float rate = GetCurrRat();
  curFov_ = GetFovByRate(rate);
  if (Ref<Camera> camera = camera_) {
    Ref<Transform> place = camera->transform();
    camera->fieldOfView = curFov_;
    place->setEulerAngles({GetRotateByRate(rate), 0, 0});
    float cut = 0;
    if (IntersectPlane(camera, place->position(), cut)) {
      place->setPosition(place->position() - place->forward() * (cut + spare));
    }
  }
  _needUpdateCamParam = false;
  OnCameraParamChange();
}

void SceneCameraController::SetCameraParamsChange(bool scaleCamera) {
  LUA_METHOD(SetCameraParamsChange, scaleCamera);
  _needUpdateCamParam = true;
}

// Whether the near plane cuts the ground from this position, and by how much.
bool SceneCameraController::IntersectPlane(const Ref<Camera>& camera, Vec3 position,
                                           Out<float> distance) {
  // Tests the ray through the middle of the screen's lower edge, which meets the ground first when
  // the camera looks down. Its origin is replaced, so the test holds for the given position and
  // not for the camera's own.
  LUA_METHOD(IntersectPlane, camera, position, distance);
  distance = 0;
  engine::Ray low = camera->viewportRay({0.5f, 0});
  low.origin = position;
  std::optional<float> away = engine::hit(low, ground);
  // The lower ray is slanted against the view axis, so it reaches the near plane later than the
  // axis does. With a near plane at 1 and a field of view of 60 degrees that is 1 / cos 30, about
  // 1.155.
  float nearEdge = camera->nearPlane / std::cos(Radians(camera->fieldOfView / 2));
  if (!away || *away >= nearEdge) return false;
  distance = camera->nearPlane - *away;
  return true;
}

// The lowest height of the camera. Below it the camera is pushed back in each frame,
// and a glide would never end.
float SceneCameraController::LowestHeight() const {
  // The lower edge of the view points down by the tilt plus half the field of view, and the sine
  // turns the length along it into a height. With a near plane at 1, a field of view of 30 and a
  // tilt of 46 this is (1.035 + 0.05) * sin 61, about 0.95. Needs a camera.
  LUA_METHOD(LowestHeight);
  float half = Radians(camera_->fieldOfView / 2), tilt = Radians(Place()->eulerAngles().x);
  return (camera_->nearPlane / std::cos(half) + spare) * std::sin(tilt + half);
}

void SceneCameraController::UpdateCameraFarPlane(float distance) {
  LUA_METHOD(UpdateCameraFarPlane, distance);
  if (camera_) camera_->farPlane = distance;
}

// With the default tilt, a camera at height 100 has the screen's centre about 96.6 units ahead of
// it.
float SceneCameraController::CamOffsetZDueY(float offsetY) const {
  LUA_METHOD(CamOffsetZDueY, offsetY);
  return camTanValue_ * offsetY;
}

// The base class sets no lower limit and leaves the target as it is; modes with terrain or other
// limits override this.
float SceneCameraController::UpdateCameraHeight(Vec3& targetPos) {
  LUA_METHOD(UpdateCameraHeight, targetPos);
  return 0;
}
void SceneCameraController::UpdateDragCameraHeight(Vec3 targetPos, Vec3& trackPos) {
  LUA_METHOD(UpdateDragCameraHeight, targetPos, trackPos);
}

// The area in which the screen's centre stays.

void SceneCameraController::UpdateCameraViewCenter(Vec3 position) {
  LUA_METHOD(UpdateCameraViewCenter, position);
  // The second coordinate is the z of the ground, not a height.
  curViewArea_ = {position.x, position.z + CamOffsetZDueY(position.y)};
}

// Works on the ground point under the screen's centre, not on the camera: it adds the offset,
// clamps the point and takes the offset off again. The height stays as given. It also overwrites
// curViewArea_, which CheckSpringArea and CheckIsOutBounds read later.
Vec3 SceneCameraController::AdjustView(Vec3 position, Out<bool> clamped) {
  LUA_METHOD(AdjustView, position, clamped);
  // A rule has divided by 0, so the camera stays where it stands.
  bool isPlace = std::isfinite(position.x + position.y + position.z);
  if (!isPlace && camera_) position = Place()->localPosition();
  UpdateCameraViewCenter(position);
  Vec2 wanted = curViewArea_;
  const engine::Rect& area = _viewArea;
  // An area with negative width or height shrinks to its lower border here, since std::clamp
  // requires that the lower limit doesn't exceed the upper one.
  curViewArea_ = {std::clamp(wanted.x, area.x, std::max(area.x, area.x + area.width)),
                  std::clamp(wanted.y, area.y, std::max(area.y, area.y + area.height))};
  clamped = curViewArea_ != wanted;
  return {curViewArea_.x, position.y, curViewArea_.y - CamOffsetZDueY(position.y)};
}
Vec3 SceneCameraController::AdjustView(Vec3 position) {
  LUA_METHOD_N(2, AdjustView, position);
  bool clamped = false;
  return AdjustView(position, clamped);
}

// Judges the centre that was stored last, so UpdateCameraViewCenter or AdjustView must have run
// for the present position. When nothing pulls, the answer is a zero vector, so callers have to go
// by needSpring.
Vec3 SceneCameraController::CheckSpringArea(Out<bool> needSpring) {
  LUA_METHOD(CheckSpringArea, needSpring);
  needSpring = false;
  Ref<Transform> place = Place();
  if (springLength <= 0.01f || !place) return {};
  bool outside = false;
  // For a border from 0 to 100 and a band of 10, the free range is 10 to 90: 4 becomes 10, 95
  // becomes 90, and 50 stays without marking the point as outside.
  auto within = [&](float value, float low, float size) {
    float high = low + size - springLength;
    low += springLength;
    outside |= value < low || value > high;
    return value < low ? low : std::min(value, high);
  };
  Vec3 inside{within(curViewArea_.x, _viewArea.x, _viewArea.width), place->localPosition().y,
              within(curViewArea_.y, _viewArea.y, _viewArea.height)};
  *needSpring = outside;
  return outside ? inside : Vec3();
}

// The border itself counts as outside, because AdjustView clamps the centre exactly onto it and a
// stricter test would miss that.
bool SceneCameraController::CheckIsOutBounds() const {
  LUA_METHOD(CheckIsOutBounds);
  return curViewArea_.x <= _viewArea.x || curViewArea_.x >= _viewArea.x + _viewArea.width ||
         curViewArea_.y <= _viewArea.y || curViewArea_.y >= _viewArea.y + _viewArea.height;
}

void SceneCameraController::FireCameraEvent() { LUA_METHOD(FireCameraEvent); }

}  // namespace client
