// The camera's directed moves, and what is told of them.
#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/scene_camera_controller.h"
#include "client/shell/game_settings.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "engine/base/log.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

constexpr float glideTime = 0.1f;   // the usual smoothing time of a glide
constexpr float glideEndSpeed = 1;  // squared

Vec3 ScreenCenterOnGround(const Ref<engine::Camera>& camera) {
  GameUtility::UpdateScreenCenterToTerrainPos(camera);
  return GameUtility::ScreenCenterToTerrainPos();
}

}  // namespace

// The camera position that brings a point of the ground under the screen's centre, at the same height.
Vec3 SceneCameraController::ToGround(Vec3 position) {
  LUA_METHOD(ToGround, position);
  UpdateCameraParams();  // a scripted move may have left another tilt
  Vec3 center = ScreenCenterOnGround(camera_);
  Ref<Transform> above = Place()->parent();
  if (above && shake_ && !shake_->done()) center = center - above->position();  // it comes back
  return Place()->localPosition() + Vec3(position.x - center.x, 0, position.z - center.z);
}

// Whoever hears of it may begin another move, which ends, too. What that one's end begins is forgotten: a
// move that begins itself anew would never end.
void SceneCameraController::BreakMove() {
  LUA_METHOD(BreakMove);
  for (int calls = 0; moveBroken_ && calls < 2; ++calls) {
    moveFinished_ = none;
    engine::guarded("end of a broken camera move", std::exchange(moveBroken_, none));
  }
}

int SceneCameraController::AwaitMove(const Delegate<void()>& broken) {
  LUA_METHOD(AwaitMove, broken);
  BreakWait();
  BreakWait();         // of a move that began with the end of the former
  _inertiaSpeed = {};  // at its edge the map would spring back, and break the wait
  waitBroken_ = broken;
  return ++wait_;
}

bool SceneCameraController::EndWait(int wait) {
  LUA_METHOD(EndWait, wait);
  bool holds = wait == wait_;
  if (holds) waitBroken_ = none;
  return holds;
}

void SceneCameraController::BreakWait() {
  LUA_METHOD(BreakWait);
  ++wait_;
  engine::guarded("end of a camera move that waits", std::exchange(waitBroken_, none));
}

bool SceneCameraController::SetTargetPos(Vec3 position, const Delegate<void()>& finish,
                                         const Delegate<void()>& broken) {
  LUA_METHOD(SetTargetPos, position, finish, broken);
  if (!camera_) return true;
  StopMoveCamera();
  BreakMove();
  if (!camera_) return true;  // who heard of it has left the camera's mode
  trackAgent_ = none;
  _trackPos = ToGround(position);
  _smoothVelocity = {};
  moveFinished_ = finish;
  moveBroken_ = broken;
  _isMoving2Pos = _needUpdate = true;
  SendCamLongMoveEvent(true);
  return true;
}

bool SceneCameraController::SetTargetPosWithResPos(Vec3 source, Vec3 target,
                                                   const Delegate<void()>& finish,
                                                   const Delegate<void()>& broken) {
  LUA_METHOD(SetTargetPosWithResPos, source, target, finish, broken);
  if (Ref<Transform> place = Place()) {
    place->setLocalPosition(ToGround(source) + Vec3(0, source.y, 0));
  }
  return SetTargetPos(target, finish, broken);
}

bool SceneCameraController::SetTargetHeight(float height, const Delegate<void()>& finish,
                                            const Delegate<void()>& broken) {
  LUA_METHOD(SetTargetHeight, height, finish, broken);
  BreakMove();
  Ref<Transform> place = Place();
  if (!place) return true;
  Vec3 from = place->localPosition();
  auto at = [&](float y) { return Vec3(from.x, y, from.z + CamOffsetZDueY(from.y - y)); };
  _isMoving2Pos = _needUpdate = true;
  _inertiaSpeed = {};
  _trackPos = at(height);
  if (trackAgentHeight_ > 0.1f) trackAgentHeight_ = height;  // it follows somebody from there, too
  moveFinished_ = finish;
  moveBroken_ = broken;
  if (from.y > cameraCtrlHeight_) {
    diveTargetData_.IsUpOrDown = from.y < height;
    diveTargetData_.IsLodChangeDone = false;
    // Down it is over at the control height at the latest.
    if (!diveTargetData_.IsUpOrDown) height = std::max(cameraCtrlHeight_, height);
    diveTargetData_.TargetPos = at(height);
    diveTargetData_.Process = GetRatByHeight(height);
    SendCameraDiveEvent(height, true, false, true);
    OnNeedUpdateLod(diveTargetData_.Process, height);
  }
  return true;
}

bool SceneCameraController::StopMoveCamera() {
  LUA_METHOD(StopMoveCamera);
  _smoothVelocity = _inertiaSpeed = {};
  BreakWait();
  if (!_isMoving2Pos) return true;
  _isMoving2Pos = false;
  if (!isTimeOfNext_) SetCameraMoveTime(glideTime, glideEndSpeed);
  diveTargetData_.IsLodChangeDone = true;
  if (Ref<Transform> place = Place()) diveTargetData_.TargetPos = place->position();
  float height = diveTargetData_.TargetPos.y;
  // Whoever hears of the stop may begin another move, even a dive.
  moveFinished_ = none;
  Delegate<void()> broken = std::exchange(moveBroken_, none);
  SendCamLongMoveEvent(false);
  if (diveTargetData_.IsLodChangeDone) SendCameraDiveEvent(height, false, true, true);
  engine::guarded("end of a stopped camera move", broken);
  return true;
}

bool SceneCameraController::SetCameraMoveTime(float time, float distance) {
  LUA_METHOD(SetCameraMoveTime, time, distance);
  move2PosDur_ = time;
  constexpr float still = 1e-4f;  // a glide that should end in the very place ends, too
  camDistance_ = std::max(distance, still);
  isTimeOfNext_ = true;
  return true;
}

bool SceneCameraController::LookAtPosAndTarget(Vec3 position, float height) {
  LUA_METHOD(LookAtPosAndTarget, position, height);
  EndFlights();
  Ref<Transform> place = Place();
  if (!place) return true;
  Vec3 from = place->localPosition();
  bool isOtherHeight = std::isfinite(height) && height != from.y;
  if (isOtherHeight) place->setLocalPosition({from.x, height, from.z});  // first: it tilts by that
  place->setLocalPosition(AdjustView(ToGround(position)));
  GameUtility::UpdateScreenCenterToTerrainPos(camera_);
  _trackPos = place->localPosition();  // a finger that drags goes on from here
  _curMinHeight = 0;                   // nor does the height follow from the place that it has left
  trackAgent_ = none;
  SetCameraParamsChange(isOtherHeight);
  UpdateCameraParams();
  GameSettings::OnWorldCameraMove();
  MapVTTerrainManager::Instance()->SetWholeWorldTerrainVisible(true);
  StopMoveCamera();  // it would leave the place again
  return true;
}

bool SceneCameraController::TrackTransform(const Ref<TransAgent>& agent, float height, float damp) {
  LUA_METHOD(TrackTransform, agent, height, damp);
  StopMoveCamera();
  BreakMove();
  trackAgent_ = agent;
  trackAgentHeight_ = height;
  _needUpdate = true;
  return true;
}
bool SceneCameraController::TrackTransform(const Ref<TransAgent>& agent, float damp) {
  LUA_METHOD_N(2, TrackTransform, agent, damp);
  return TrackTransform(agent, 0, damp);
}
bool SceneCameraController::ClearTrackNodeObject() {
  LUA_METHOD(ClearTrackNodeObject);
  trackAgent_ = none;
  return false;
}
bool SceneCameraController::IsTracking(const Ref<TransAgent>& agent) const {
  LUA_METHOD(IsTracking, agent);
  return trackAgent_ == agent;
}

bool SceneCameraController::IsSent() const {
  LUA_METHOD(IsSent);
  return _isMoving2Pos || trackAgent_;
}

bool SceneCameraController::ShakeCamera(float duration, float strength, int vibrato,
                                        const Delegate<void()>& finish) {
  LUA_METHOD(ShakeCamera, duration, strength, vibrato, finish);
  Ref<Transform> place = Place();
  if (!canShakeCam_ || !place) return true;
  EndShake();
  Ref<Transform> shaken = place->parent() ? place->parent() : place;
  shake_ = engine::shakePosition(shaken, duration,
                                 {.strength = {strength, 0, strength}, .vibrato = vibrato});
  shake_->onComplete({this, [this, finish] {
                        OnCameraParamChange();  // what was seen on the way is too far aside
                        finish();
                      }});
  return true;
}

bool SceneCameraController::MoveCameraPosAndFov(float moveStart, Vec3 targetPos, float moveDuration,
                                                float rotateStart, Vec3 targetEuler,
                                                float rotateDuration, float fovStart,
                                                float targetFov, float fovDuration,
                                                const Delegate<void()>& finish) {
  LUA_METHOD(MoveCameraPosAndFov, moveStart, targetPos, moveDuration, rotateStart, targetEuler,
             rotateDuration, fovStart, targetFov, fovDuration, finish);
  Ref<Transform> place = Place();
  if (!place) return true;
  StopCamera();  // nothing takes it back from there
  _curMinHeight = 0;
  trackAgent_ = none;
  Ref<engine::Sequence> moves = engine::sequence();
  moves->insert(moveStart, engine::moveTo(place, targetPos, moveDuration));
  moves->insert(rotateStart,
                engine::turnTo(place, targetEuler, rotateDuration)->ease(engine::Ease::Linear));
  moves->insert(fovStart, engine::fieldOfViewTo(camera_, targetFov, fovDuration));
  auto step = [this, height = place->localPosition().y]() mutable {
    GameUtility::UpdateScreenCenterToTerrainPos(camera_);
    UpdateCameraViewCenter(Place()->localPosition());
    OnCameraParamChange();
    if (LockCamPos) GameSettings::OnWorldCameraMove();
    float before = std::exchange(height, Place()->localPosition().y);
    if (height != before) SendNeedUpdateLod();
  };
  moves->owner(place)->onComplete(finish)->onStep({this, step});
  Fly(moves);
  return true;
}

void SceneCameraController::Fly(const Ref<engine::Tween>& flight) {
  LUA_METHOD(Fly, flight);
  std::erase_if(flights_, [](const Ref<engine::Tween>& one) { return one->done(); });
  flights_.push_back(flight);
}

void SceneCameraController::EndFlights() {
  LUA_METHOD(EndFlights);
  // Whoever hears of an end may begin the next flight, which ends, too.
  for (int most = 10; !flights_.empty() && most > 0; --most) {
    for (const Ref<engine::Tween>& flight : std::exchange(flights_, {})) engine::kill(flight, true);
  }
}

void SceneCameraController::EndTweens() {
  LUA_METHOD(EndTweens);
  EndFlights();
  EndShake();
  engine::killAll(Place());
}

// Where it began, and without a word.
void SceneCameraController::EndShake() {
  LUA_METHOD(EndShake);
  if (shake_) shake_->onComplete(none);
  engine::kill(shake_, true);
}

// What is told

void SceneCameraController::SendCameraDiveEvent(float height, bool isDive, bool isStop,
                                                bool isSendUpdateLod) {
  LUA_METHOD(SendCameraDiveEvent, height, isDive, isStop, isSendUpdateLod);
  if (lodDiveMsg_->IsDive != isDive) GameUtility::UseHighFrameRate(isDive, !isDive);
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::CamDiveEvent,
                                                     {height, isDive, diveTargetData_.IsUpOrDown});
  lodDiveMsg_->IsDive = isDive;
  lodDiveMsg_->IsStop = isStop;
  lodDiveMsg_->TargetPos = diveTargetData_.TargetPos;
  EventManager::Instance()->PostMessage(EEventType::CamDiveEvent, lodDiveMsg_);
  SendNeedUpdateLod();
}

void SceneCameraController::SendCamLongMoveEvent(bool isMoving) {
  LUA_METHOD(SendCamLongMoveEvent, isMoving);
  if (longMoveMsg_->IsMoving == isMoving) return;
  GameUtility::UseHighFrameRate(isMoving, !isMoving);
  longMoveMsg_->IsMoving = isMoving;
  EventManager::Instance()->PostMessage(EEventType::CamLongMoving, longMoveMsg_);
}

void SceneCameraController::SendNeedUpdateLod() {
  LUA_METHOD(SendNeedUpdateLod);
  if (Ref<Transform> place = Place()) OnNeedUpdateLod(GetCurrRat(), place->localPosition().y);
}

}  // namespace client
