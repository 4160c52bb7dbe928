// How the camera follows the fingers, frame by frame.
#include <cmath>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/scene/scene_camera_controller.h"
#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "engine/base/log.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float pinchRay = 1100;
constexpr float pinchWay = 64;       // the camera's way while two fingers go 2.7 times as far apart
constexpr float pinchStep = 0.02f;   // part of the camera's way after which the speed changes
constexpr float fastDrag = 150;      // pixels in a tuned frame that make a drag fast
constexpr float wholeFovRange = 26;  // degrees from the smallest field of view to the widest

float Squared(const Vec3& v) { return engine::dot(v, v); }

// The ground under a point of the screen; none where there is no ground.
std::optional<Vec3> GroundUnder(const Ref<engine::Camera>& camera, const Vec2& point,
                                float length = engine::endless) {
  int ground = engine::Layers::bit(engine::Layers::number("TerrianLayer"));
  auto hit = engine::rayNearest(camera->screenRay(point), length, ground);
  return hit ? std::optional(hit->point) : std::nullopt;
}

// The way on the ground from under one point of the screen to under another, as a map shows it.
std::optional<Vec3> GroundBetween(const Ref<engine::Camera>& camera, const Vec2& from,
                                  const Vec2& to) {
  auto begin = GroundUnder(camera, from), end = GroundUnder(camera, to);
  if (!begin || !end) return std::nullopt;
  return Vec3{end->x - begin->x, 0, end->z - begin->z};
}

}  // namespace

bool SceneCameraController::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (LockCamPos) {
    dragTime_ = 0;  // a finger that still drags when the camera is unlocked begins anew
    return false;
  }
  IsTick = MoveCamera(deltaTime);
  return IsTick;
}

bool SceneCameraController::MoveCamera(float deltaTime) {
  LUA_METHOD(MoveCamera, deltaTime);
  if (!camera_) return false;
  Ref<UInput> fingers = UInput::Instance();
  bool drags = fingers->isDrag() && !FreezeCamMove;
  if (!drags) dragTime_ = 0;
  GameUtility::UpdateScreenCenterToTerrainPos(camera_);
  _needUpdate = false;
  if (!fingers->isInputScale()) pinchReady_ = false;

  if (_isMoving2Pos) {
    Glide(deltaTime);
  } else if (fingers->isPress()) {
    _smoothVelocity = _inertiaSpeed = {};
    _trackPos = Place()->localPosition();
    _needUpdate = true;
  } else if (fingers->isInputScale() && !FreezeCamMove) {
    Pinch();
  } else if (drags) {
    Drag(deltaTime);
  } else if (trackAgent_) {
    Follow(deltaTime);
  } else if (_inertiaSpeed != Vec3()) {
    Inertia(deltaTime);
  } else {
    BottomSpring();
  }

  bool paramsChanged = _needUpdateCamParam;
  if (paramsChanged) UpdateCameraParams();
  if (_needUpdate || paramsChanged) {
    GameUtility::UpdateScreenCenterToTerrainPos(camera_);  // for whoever asks in this frame
    GameSettings::OnWorldCameraMove();
  }
  return _needUpdate;
}

void SceneCameraController::PlaceAt(Vec3 position) {
  LUA_METHOD(PlaceAt, position);
  _curMinHeight = UpdateCameraHeight(position);
  Ref<Transform> place = Place();
  const float before = place->localPosition().y;
  place->setLocalPosition(AdjustView(position));
  SetCameraParamsChange(place->localPosition().y != before);
  _needUpdate = true;
}

void SceneCameraController::Glide(float deltaTime) {
  LUA_METHOD(Glide, deltaTime);
  Ref<Transform> place = Place();
  isTimeOfNext_ = false;
  const float speed = Squared(_smoothVelocity);
  _curMinHeight = UpdateCameraHeight(_trackPos);
  float raise = std::max(0.0f, LowestHeight() - _trackPos.y);
  _trackPos = _trackPos + Vec3(0, raise, -CamOffsetZDueY(raise));
  // The rules may have made the area smaller, and a glide that leaves it ends.
  Vec3 smooth = engine::smoothDamp(AdjustView(place->localPosition()), _trackPos, _smoothVelocity,
                                   move2PosDur_, deltaTime);
  constexpr float unseen = 0.1f;  // a rest of the way that is so short is left out
  // The glide ends once it slows down, even if its goal isn't a number, but not when it
  // has only begun.
  const float next = Squared(_smoothVelocity);
  const bool slows = !(next >= camDistance_) && !(next > speed);
  if (slows && engine::distance(smooth, _trackPos) < unseen) smooth = _trackPos;
  bool clamped = false;
  Vec3 there = AdjustView(smooth, clamped);
  place->setLocalPosition(there);
  SetCameraParamsChange(true);
  bool atEdge = clamped && engine::distance(there, smooth) > 0.01f;  // more than a rounding error
  _needUpdate = !atEdge && !slows;
  bool isThere = !_needUpdate;
  bool isDeep = !diveTargetData_.IsUpOrDown && there.y <= diveTargetData_.TargetPos.y;
  if (isThere || isDeep) diveTargetData_.IsLodChangeDone = true;
  if (!isThere) return;
  _smoothVelocity = {};
  _isMoving2Pos = isLongMove_ = false;
  SetCameraMoveTime(0.1f, 1);
  _trackPos = smooth;
  moveBroken_ = none;
  End(std::exchange(moveFinished_, none));
}

float SceneCameraController::CameraScaleSpeed() const {
  LUA_GET(CameraScaleSpeed);
  Ref<Transform> place = Place();
  if (!place || place->localPosition().y <= bigWorldCityHeight_) return staticScaleSpeed_;
  return scaleSpeed_ *
         engine::lerp(minScaleSpeed_, maxScaleSpeed_, (curFov_ - MinFov) / wholeFovRange);
}

// Slides the camera along a line to the ground between two fingers, which stays between them.
void SceneCameraController::Pinch() {
  LUA_METHOD(Pinch);
  Ref<UInput> fingers = UInput::Instance();
  const engine::Touch one = fingers->GetTouch(0), other = fingers->GetTouch(1);
  const Vec2 between = (one.position + other.position) * 0.5f;
  const Vec3 from = Place()->localPosition();
  _smoothVelocity = _inertiaSpeed = {};
  _needUpdate = true;
  if (!pinchReady_) {
    auto taken = GroundUnder(camera_, between - (one.movement + other.movement) * 0.5f, pinchRay);
    if (!taken) return;  // no ground lies between the fingers yet
    scaleBeginPoint_ = from;
    scaleEndPoint_ = *taken - ShakenBy();
    _lerpValue = 0;
    pinchReady_ = true;
  }
  // The logarithm of the share by which the fingers have parted, so that the screen's
  // resolution doesn't count.
  const float apart = engine::distance(one.position, other.position);
  const float before = apart - fingers->scaleValue / UInput::TouchScaleFactor;
  const float least = engine::Touch::leastDrag();
  const float share = std::log(std::max(apart, least) / std::max(before, least));
  scaleDir_ = engine::normalized(scaleEndPoint_ - from);
  Vec3 there = from;
  // The speed depends on the height, which also changes within a long frame. So the way
  // is cut into steps.
  const int steps = 1 + engine::toInt(std::abs(share) / pinchStep);
  for (int left = steps; left > 0; --left) {
    const float step = share / static_cast<float>(steps) * pinchWay * CameraScaleSpeed();
    _lerpValue += step;
    there += scaleDir_ * step;
    there.y = std::max(std::min(there.y, MaxCameraHeight), MinCameraHeight);
    LookFrom(there);
  }
  _curMinHeight = UpdateCameraHeight(there);
  // A step that is too long leads to the lowest height; a camera below that comes no lower.
  there.y = std::min(std::max(there.y, std::min(from.y, _curMinHeight)), MaxCameraHeight);
  LookFrom(there);
  // The fingers keep the ground that they took, whatever hills lie around it.
  const Vec3 taken = scaleEndPoint_ + ShakenBy();
  const engine::Ray ray = camera_->screenRay(between);
  if (auto away = engine::hit(ray, engine::Plane::through(taken, Vec3::up))) {
    there += taken - ray.at(*away);
  }
  _trackPos = AdjustView(there);
  Place()->setLocalPosition(_trackPos);
  SetCameraParamsChange(true);
}

// Puts the camera there, with the field of view and tilt of that height, before anybody is told.
void SceneCameraController::LookFrom(Vec3 position) {
  LUA_METHOD(LookFrom, position);
  const float rate = GetRatByHeight(position.y);
  Place()->setLocalPosition(position);
  Place()->setEulerAngles({GetRotateByRate(rate), 0, 0});
  camera_->fieldOfView = curFov_ = GetFovByRate(rate);
}

// Moves the camera so that the ground that the finger took as it landed stays under the finger.
void SceneCameraController::Drag(float deltaTime) {
  LUA_METHOD(Drag, deltaTime);
  Ref<UInput> fingers = UInput::Instance();
  if (fingers->curTouchCount != 1) {
    _inertiaSpeed = {};  // a map that two fingers held doesn't glide on
    return;
  }
  const engine::Touch finger = fingers->GetTouch(0);
  const float step = engine::length(finger.speed) * engine::tunedFrame;
  if (step * step >= fingers->ignoreTouchLengthMax) return;
  dragOffset_ = finger.dragged(fingers->DragDistance()) - finger.movement;
  auto way = GroundBetween(camera_, fingers->curTouchPos, fingers->oldTouchPos - dragOffset_);
  if (!way) return;
  _inertiaSpeed = FlingSpeed(deltaTime);
  step >= fastDrag ? GameSettings::BigWorldHighFrameRate(true, false)
                   : GameSettings::UseHighFrameRate(false, true);
  if (dragTime_ == 0) _trackPos = Place()->localPosition();
  dragTime_ += deltaTime;
  _trackPos += *way;
  _curMinHeight = UpdateCameraHeight(_trackPos);
  Vec3 there = AdjustView(engine::smoothDamp(Place()->localPosition(), _trackPos, _smoothVelocity,
                                             dragSmoothTime_, deltaTime));
  UpdateDragCameraHeight(there, _trackPos);
  Place()->setLocalPosition(there);
  SetCameraParamsChange(pinchReady_);
  _needUpdate = true;
}

// The speed of the ground under the finger, by the clock that moves the map.
Vec3 SceneCameraController::FlingSpeed(float deltaTime) const {
  LUA_METHOD(FlingSpeed, deltaTime);
  const engine::Touch finger = UInput::Instance()->GetTouch(0);
  constexpr float moment = engine::tunedFrame;
  auto way = GroundBetween(camera_, finger.position, finger.position - finger.speed * moment);
  return way.value_or(Vec3()) * engine::divide(engine::Time::unscaledDelta(), moment * deltaTime);
}

// Follows somebody. The camera keeps its distance behind whoever goes evenly, however
// long each frame is.
void SceneCameraController::Follow(float deltaTime) {
  LUA_METHOD(Follow, deltaTime);
  _inertiaSpeed = {};  // else the map would glide on from an old swipe when the way ends
  const Vec3 from = Place()->localPosition(), before = _trackPos;
  Vec3 center = GameUtility::ScreenCenterToTerrainPos();
  _trackPos = from + GameUtility::ConvertPosToTerrianPos(trackAgent_->position()) - center;
  if (trackAgentHeight_ > 0.1f) {
    _trackPos.y = trackAgentHeight_;
    _trackPos.z += CamOffsetZDueY(from.y - trackAgentHeight_);
  }
  constexpr float share = GameDefine::CAMERA_FOLLOWSPEED * engine::tunedFrame;
  const float left = 1 - engine::approach(share, 1);  // share of distance left after a second
  Vec3 speed = (_trackPos - before) * engine::divide(1, deltaTime);
  PlaceAt(_trackPos - (before - from) * std::pow(left, deltaTime) -
          engine::coast(speed, left, deltaTime));
}

void SceneCameraController::Inertia(float deltaTime) {
  LUA_METHOD(Inertia, deltaTime);
  Ref<UInput> fingers = UInput::Instance();
  if (fingers->isRelease() && fingers->curTouchCount == 1) {
    _inertiaSpeed = FlingSpeed(deltaTime);  // the finger may have come to rest
  } else if (fingers->isTapScreen()) {
    _needUpdate = true;
    return;
  }
  bool spring = false;
  Vec3 inside = CheckSpringArea(spring);
  Vec3 there = Place()->localPosition() +
               engine::coast(_inertiaSpeed, std::pow(slowing_, spring ? 10 : 2), deltaTime);
  if (Squared(_inertiaSpeed) < (spring ? 4 : 0.001f)) {
    _inertiaSpeed = {};
    if (spring) SetTargetPos(inside, none, none);
  }
  if (Squared(_inertiaSpeed) <= 1) GameSettings::BigWorldHighFrameRate(false, true);
  PlaceAt(there);
}

// Lifts a camera that sank too low, as soon as no finger holds it.
void SceneCameraController::BottomSpring() {
  LUA_METHOD(BottomSpring);
  if (Place()->localPosition().y >= _curMinHeight + 1) return;
  Ref<UInput> fingers = UInput::Instance();
  _needUpdate = fingers->curTouchCount > 0 && !fingers->isRelease();
  if (_needUpdate) return;
  SetCameraMoveTime(bottomSpringSpeed_, 1);
  Rise(_curMinHeight + 1.1f, none, none);
}

void SceneCameraController::MoveCamraToDir(float deltaTime) {
  LUA_METHOD(MoveCamraToDir, deltaTime);
  Ref<Transform> place = Place();
  if (!place || LockCamPos || FreezeCamMove) return;
  Vec2 aim = engine::normalized(UInput::Instance()->TapPosition() - GameDefine::ScreenCenter());
  Vec2 step = aim * (screenEdgeSpeed_ * deltaTime);
  _trackPos = place->localPosition() + Vec3(step.x, 0, step.y);
  GameUtility::UpdateScreenCenterToTerrainPos(camera_);
  PlaceAt(_trackPos);    // higher where it leaves a city
  UpdateCameraParams();  // else this frame would still use the old place
}

bool SceneCameraController::StopCamera() {
  LUA_METHOD(StopCamera);
  StopMoveCamera();
  if (Ref<Transform> place = Place()) _trackPos = place->localPosition();
  _needUpdate = true;
  return true;
}

}  // namespace client
