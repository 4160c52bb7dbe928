// How the camera follows the fingers, frame by frame.
#include <cmath>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/scene/scene_camera_controller.h"
#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "engine/base/log.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float pinchRay = 1100;
constexpr float pinchStep = 0.03f;   // of the way for each unit of UInput.scaleValue
constexpr float fastDrag = 150;      // pixels a frame
constexpr float wholeFovRange = 26;  // from the smallest field of view to the widest

float Squared(const Vec3& v) { return engine::dot(v, v); }

// The ground under a point of the screen, or nothing beside the ground.
std::optional<Vec3> GroundUnder(const Ref<engine::Camera>& camera, const Vec2& point,
                                float length = engine::endless) {
  int ground = engine::Layers::bit(engine::Layers::number("TerrianLayer"));
  auto hit = engine::rayNearest(camera->screenRay(point), length, ground);
  return hit ? std::optional(hit->point) : std::nullopt;
}

}  // namespace

bool SceneCameraController::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (LockCamPos) {
    dragTime_ = 0;  // a finger that still drags when it is unlocked begins anew from there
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
  if (!drags) {
    dragTime_ = 0;
    dragOffset_ = {};
  }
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
    if (!Drag(deltaTime)) return true;
  } else if (trackAgent_) {
    Follow(deltaTime);
  } else if (_inertiaSpeed != Vec3()) {
    Inertia(deltaTime);
  } else {
    BottomSpring();
  }

  bool paramsChanged = _needUpdateCamParam;
  if (paramsChanged) UpdateCameraParams();
  if (_needUpdate || paramsChanged) GameSettings::OnWorldCameraMove();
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
  Vec3 smooth = engine::smoothDamp(place->localPosition(), _trackPos, _smoothVelocity, move2PosDur_,
                                   deltaTime);
  constexpr float unseen = 0.1f;  // so short a rest of the way is left out
  // Also on its way to nowhere, but not when it has only begun.
  const float next = Squared(_smoothVelocity);
  const bool slows = !(next >= camDistance_) && !(next > speed);
  if (slows && engine::distance(smooth, _trackPos) < unseen) smooth = _trackPos;
  bool clamped;
  Vec3 there = AdjustView(smooth, clamped);
  place->setLocalPosition(there);
  SetCameraParamsChange(true);
  bool atEdge = clamped && engine::distance(there, smooth) > 0.01f;  // more than rounding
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

// The camera slides along a line to the ground between the fingers.
void SceneCameraController::Pinch() {
  LUA_METHOD(Pinch);
  Ref<UInput> fingers = UInput::Instance();
  Vec3 from = Place()->localPosition();
  _smoothVelocity = _inertiaSpeed = {};
  _needUpdate = true;
  if (!pinchReady_) {
    auto between = GroundUnder(camera_, fingers->scaleCenterPos, pinchRay);
    if (!between) return;  // a later frame may meet the ground
    scaleBeginPoint_ = from;
    scaleEndPoint_ = AdjustView({between->x, 0, between->z});
    scaleDir_ = engine::normalized(scaleEndPoint_ - scaleBeginPoint_);
    _lerpValue = 0;
    pinchReady_ = true;
    SetCameraParamsChange(true);
  }
  _lerpValue += fingers->scaleValue * pinchStep * CameraScaleSpeed();
  Vec3 there = scaleBeginPoint_ + scaleDir_ * _lerpValue;
  if (there.y < MinCameraHeight || there.y > MaxCameraHeight) {
    float limit = there.y < MinCameraHeight ? MinCameraHeight : MaxCameraHeight;
    float slope = engine::divide(scaleEndPoint_.z - from.z, from.y);
    there = {from.x, limit, scaleEndPoint_.z - limit * slope};
  }
  _curMinHeight = UpdateCameraHeight(there);
  if (there.y < _curMinHeight || there.y > MaxCameraHeight) return;
  _trackPos = AdjustView(there);
  Place()->setLocalPosition(_trackPos);
  SetCameraParamsChange(true);
}

// The ground stays under the finger. False in the first frame of a drag, which only takes its measure.
bool SceneCameraController::Drag(float deltaTime) {
  LUA_METHOD(Drag, deltaTime);
  Ref<UInput> fingers = UInput::Instance();
  if (fingers->curTouchCount != 1) {
    _inertiaSpeed = {};  // a map that two fingers held doesn't glide on
    return true;
  }
  if (engine::dot(fingers->dragDelta, fingers->dragDelta) >= fingers->ignoreTouchLengthMax) {
    return true;
  }
  Vec2 step = fingers->curTouchPos - fingers->oldTouchPos;
  auto now = GroundUnder(camera_, fingers->curTouchPos);
  auto before = GroundUnder(camera_, fingers->oldTouchPos - dragOffset_);
  if (!now || !before) return true;
  Vec3 way = *before - *now;
  if (deltaTime > 0) _inertiaSpeed = way * (1 / deltaTime);
  way.y = 0;
  if (engine::length(step) >= fastDrag) {
    GameSettings::BigWorldHighFrameRate(true, false);
  } else {
    GameSettings::UseHighFrameRate(false, true);
  }
  if (dragTime_ == 0) {
    _trackPos = Place()->localPosition();
    dragTime_ = deltaTime;
    dragOffset_ += step * deltaTime;
    return false;
  }
  dragOffset_ = {};
  _trackPos += way;
  _curMinHeight = UpdateCameraHeight(_trackPos);
  Vec3 there = AdjustView(engine::smoothDamp(Place()->localPosition(), _trackPos, _smoothVelocity,
                                             dragSmoothTime_, deltaTime));
  UpdateDragCameraHeight(there, _trackPos);
  Place()->setLocalPosition(there);
  SetCameraParamsChange(pinchReady_);
  _needUpdate = true;
  return true;
}

void SceneCameraController::Follow(float deltaTime) {
  LUA_METHOD(Follow, deltaTime);
  Vec3 from = Place()->localPosition();
  Vec3 center = GameUtility::ScreenCenterToTerrainPos();
  _trackPos = from + GameUtility::ConvertPosToTerrianPos(trackAgent_->position()) - center;
  if (trackAgentHeight_ > 0.1f) {
    _trackPos.y = trackAgentHeight_;
    _trackPos.z += CamOffsetZDueY(from.y - trackAgentHeight_);
  }
  PlaceAt(engine::lerp(from, _trackPos, GameDefine::CAMERA_FOLLOWSPEED * deltaTime));
}

void SceneCameraController::Inertia(float deltaTime) {
  LUA_METHOD(Inertia, deltaTime);
  if (UInput::Instance()->isTapScreen()) {
    _needUpdate = true;
    return;
  }
  bool spring;
  Vec3 inside = CheckSpringArea(spring);
  _inertiaSpeed = _inertiaSpeed * std::pow(slowing_, (spring ? 10 : 2) * deltaTime);
  Vec3 there = Place()->localPosition() + _inertiaSpeed * deltaTime;
  if (Squared(_inertiaSpeed) < (spring ? 4 : 0.001f)) {
    _inertiaSpeed = {};
    if (spring) SetTargetPos(inside, none, none);
  }
  if (Squared(_inertiaSpeed) <= 1) GameSettings::BigWorldHighFrameRate(false, true);
  PlaceAt(there);
}

// Lifts a camera that sank too low, once no finger holds it.
void SceneCameraController::BottomSpring() {
  LUA_METHOD(BottomSpring);
  Ref<UInput> fingers = UInput::Instance();
  bool held = fingers->isDrag() || fingers->isInputScale() || fingers->isPress() ||
              (fingers->curTouchCount > 0 && !fingers->isRelease());
  if (held || Place()->localPosition().y >= _curMinHeight + 1) return;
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
  place->setLocalPosition(AdjustView(_trackPos));
  OnCameraParamChange();  // no other step follows that would look where it is
}

bool SceneCameraController::StopCamera() {
  LUA_METHOD(StopCamera);
  StopMoveCamera();
  if (Ref<Transform> place = Place()) _trackPos = place->localPosition();
  _needUpdate = true;
  return true;
}

}  // namespace client
