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

constexpr float glideTime = 0.1f;   // the usual smoothing time of a glide, in seconds
constexpr float glideEndSpeed = 1;  // squared speed at which a glide usually ends

Vec3 ScreenCenterOnGround(const Ref<engine::Camera>& camera) {
  GameUtility::UpdateScreenCenterToTerrainPos(camera);
  return GameUtility::ScreenCenterToTerrainPos();
}

}  // namespace

// The camera position that brings a point of the ground under the screen's centre, at
// the same height.
Vec3 SceneCameraController::ToGround(Vec3 position) {
  LUA_METHOD(ToGround, position);
  UpdateCameraParams();  // a scripted move may have left another tilt
  Vec3 center = ScreenCenterOnGround(camera_) - ShakenBy();
  return Place()->localPosition() + Vec3(position.x - center.x, 0, position.z - center.z);
}

// Ends whatever has moved the camera. From now on the camera follows `followed`, or
// nobody. Those who waited for the former move hear of its end when the next one has
// begun (`Tell`), since they may send the camera on.
void SceneCameraController::TakeOver(Ref<TransAgent> followed) {
  LUA_METHOD(TakeOver, followed);
  if (Place() && !Place()->parent()) EndShake();  // a shake moves the camera itself
  trackAgent_ = followed;
  _smoothVelocity = _inertiaSpeed = {};
  dragTime_ = 0;  // fingers that hold the map go on from the new place
  pinchReady_ = false;
  ++wait_;
  End(std::exchange(moveBroken_, none));
  End(std::exchange(waitBroken_, none));
  for (const Flight& flight : std::exchange(flights_, {})) {
    if (!flight.tween->done()) End(flight.finish);
    engine::kill(flight.tween);
  }
  if (!std::exchange(_isMoving2Pos, false)) return;
  moveFinished_ = none;
  isLongMove_ = false;
  diveTargetData_.IsLodChangeDone = isDiveStopped_ = true;
  if (!isTimeOfNext_) SetCameraMoveTime(glideTime, glideEndSpeed);
}

void SceneCameraController::End(const Delegate<void()>& waiting) {
  LUA_METHOD(End, waiting);
  if (waiting) ends_.push_back(waiting);
}

int SceneCameraController::AwaitMove(const Delegate<void()>& broken) {
  LUA_METHOD(AwaitMove, broken);
  _inertiaSpeed = {};  // at its edge the map would spring back, and break the wait
  End(std::exchange(waitBroken_, broken));
  int wait = ++wait_;
  Tell();
  return wait;
}

bool SceneCameraController::EndWait(int wait) {
  LUA_METHOD(EndWait, wait);
  bool holds = wait == wait_;
  if (holds) waitBroken_ = none;
  return holds;
}

bool SceneCameraController::SetTargetPos(Vec3 position, const Delegate<void()>& finish,
                                         const Delegate<void()>& broken) {
  LUA_METHOD(SetTargetPos, position, finish, broken);
  if (!camera_) return true;
  TakeOver(none);
  GlideTo(ToGround(position), finish, broken);
  isLongMove_ = true;
  Tell();
  return true;
}

void SceneCameraController::GlideTo(Vec3 place, const Delegate<void()>& finish,
                                    const Delegate<void()>& broken) {
  LUA_METHOD(GlideTo, place, finish, broken);
  _trackPos = place;
  moveFinished_ = finish;
  moveBroken_ = broken;
  _isMoving2Pos = _needUpdate = true;
}

bool SceneCameraController::SetTargetPosWithResPos(Vec3 source, Vec3 target,
                                                   const Delegate<void()>& finish,
                                                   const Delegate<void()>& broken) {
  LUA_METHOD(SetTargetPosWithResPos, source, target, finish, broken);
  if (Ref<Transform> place = Place()) {
    Vec3 from = ToGround(source) + Vec3(0, source.y, 0);
    // A rule has divided by 0, so the way begins where the camera is.
    if (std::isfinite(from.x + from.y + from.z)) place->setLocalPosition(from);
  }
  return SetTargetPos(target, finish, broken);
}

// Glides to another height, from where the camera goes on following somebody.
bool SceneCameraController::SetTargetHeight(float height, const Delegate<void()>& finish,
                                            const Delegate<void()>& broken) {
  LUA_METHOD(SetTargetHeight, height, finish, broken);
  if (!camera_) return true;
  TakeOver(trackAgent_);
  if (trackAgentHeight_ > 0.1f) trackAgentHeight_ = height;
  Rise(height, finish, broken);
  Tell();
  return true;
}

void SceneCameraController::Rise(float height, const Delegate<void()>& finish,
                                 const Delegate<void()>& broken) {
  LUA_METHOD(Rise, height, finish, broken);
  Vec3 from = AdjustView(Place()->localPosition());
  auto at = [&](float y) { return Vec3(from.x, y, from.z + CamOffsetZDueY(from.y - y)); };
  GlideTo(at(height), finish, broken);
  if (from.y <= cameraCtrlHeight_) return;
  // A dive down ends at the control height at the latest.
  bool isUp = from.y < height;
  float end = isUp ? height : std::max(cameraCtrlHeight_, height);
  diveTargetData_ = {at(end), GetRatByHeight(end), false, isUp};
  isDiveNew_ = true;
}

// Stops all moves. A camera that follows somebody goes on with it.
bool SceneCameraController::StopMoveCamera() {
  LUA_METHOD(StopMoveCamera);
  TakeOver(trackAgent_);
  Tell(true);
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

// Keeps the camera here. Neither the lowest height of its former place nor a finger
// takes it away again.
void SceneCameraController::StayHere() {
  LUA_METHOD(StayHere);
  if (Ref<Transform> place = Place()) _trackPos = place->localPosition();
  _curMinHeight = 0;
  _needUpdate = true;
}

bool SceneCameraController::LookAtPosAndTarget(Vec3 position, float height) {
  LUA_METHOD(LookAtPosAndTarget, position, height);
  Ref<Transform> place = Place();
  if (!place) return true;
  TakeOver(none);
  Vec3 from = place->localPosition();
  bool isOtherHeight = std::isfinite(height) && height != from.y;
  // The height is set first, since it decides the tilt.
  if (isOtherHeight) place->setLocalPosition({from.x, height, from.z});
  place->setLocalPosition(AdjustView(ToGround(position)));
  GameUtility::UpdateScreenCenterToTerrainPos(camera_);
  StayHere();
  SetCameraParamsChange(isOtherHeight);
  UpdateCameraParams();
  GameSettings::OnWorldCameraMove();
  MapVTTerrainManager::Instance()->SetWholeWorldTerrainVisible(true);
  Tell();
  return true;
}

bool SceneCameraController::TrackTransform(const Ref<TransAgent>& agent, float height, float damp) {
  LUA_METHOD(TrackTransform, agent, height, damp);
  TakeOver(agent);
  trackAgentHeight_ = height;
  StayHere();
  Tell();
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

bool SceneCameraController::IsDiving() const {
  LUA_METHOD(IsDiving);
  return !diveTargetData_.IsLodChangeDone;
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
  if (!std::isfinite(strength)) strength = 0;  // a rule has divided by 0
  EndShake();
  Ref<Transform> shaken = place->parent() ? place->parent() : place;
  shakeRest_ = shaken->position();
  shake_ = engine::shakePosition(shaken, duration,
                                 {.strength = {strength, 0, strength}, .vibrato = vibrato});
  shake_->onComplete({this, [this, finish] {
                        // The view was last worked out during the shake, with the camera too far
                        // aside.
                        OnCameraParamChange();
                        End(finish);
                        Tell();
                      }});
  shake_->onStep({this, [] { GameSettings::OnWorldCameraMove(); }});
  Tell();
  return true;
}

// How far a shake holds the camera aside of where it will stand again.
Vec3 SceneCameraController::ShakenBy() const {
  LUA_METHOD(ShakenBy);
  Ref<Transform> place = Place(), above = place ? place->parent() : none;
  bool isAside = above && shake_ && !shake_->done();
  return isAside ? above->position() - shakeRest_ : Vec3();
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
  // A rule has divided by 0, so the camera stays where it is.
  if (!std::isfinite(targetPos.x + targetPos.y + targetPos.z)) targetPos = place->position();
  std::vector<Flight> others = std::exchange(flights_, {});  // flights play beside each other
  TakeOver(none);
  flights_ = std::move(others);
  StayHere();
  Ref<engine::Sequence> moves = engine::sequence();
  moves->insert(moveStart, engine::moveTo(place, targetPos, moveDuration));
  moves->insert(rotateStart,
                engine::turnTo(place, targetEuler, rotateDuration)->ease(engine::Ease::Linear));
  moves->insert(fovStart, engine::fieldOfViewTo(camera_, targetFov, fovDuration));
  auto step = [this] {
    GameUtility::UpdateScreenCenterToTerrainPos(camera_);
    UpdateCameraViewCenter(Place()->localPosition());
    OnCameraParamChange();
    GameSettings::OnWorldCameraMove();
  };
  moves->owner(place)->onStep({this, step});
  Fly(moves, finish);
  Tell();
  return true;
}

void SceneCameraController::Fly(const Ref<engine::Tween>& flight, const Delegate<void()>& finish) {
  LUA_METHOD(Fly, flight, finish);
  std::erase_if(flights_, [](const Flight& one) { return one.tween->done(); });
  flights_.push_back({flight->onComplete(finish), finish});
}

void SceneCameraController::EndTweens() {
  LUA_METHOD(EndTweens);
  EndShake();
  engine::killAll(Place());
  Tell();
}

// Ends a shake where it began. Those who wait for its end hear of it when the next one has begun.
void SceneCameraController::EndShake() {
  LUA_METHOD(EndShake);
  bool wasTelling = std::exchange(isTelling_, true);
  engine::kill(shake_, true);
  isTelling_ = wasTelling;
}

// What is told of the camera's moves.

// Tells what is new. Whoever hears something may send or stop the camera, of which the
// next ones hear. Two who want the camera back whenever they lose it would go on for
// ever, so after some turns the rest is told in the next frame.
void SceneCameraController::Tell(bool moves) {
  LUA_METHOD(Tell, moves);
  tellsMoves_ = tellsMoves_ || moves;
  if (std::exchange(isTelling_, true)) return;
  bool hasMore = true;
  for (int most = 10; most > 0 && hasMore; --most) {
    engine::guarded("moves of a camera", [&] {
      if (tellsMoves_ && TellNextMove()) return;
      hasMore = !ends_.empty();
      if (!hasMore) return;
      Delegate<void()> told = std::move(ends_.front());
      ends_.pop_front();
      told();
    });
  }
  isTelling_ = tellsMoves_ = false;
}

// Tells one thing that differs from what was told last, ends first. Each glide that was
// stopped counts as a dive.
bool SceneCameraController::TellNextMove() {
  LUA_METHOD(TellNextMove);
  if (longMoveMsg_->IsMoving && (isDiveStopped_ || !isLongMove_)) {
    SendCamLongMoveEvent(false);
    return true;
  }
  const bool dives = IsDiving(), isNew = std::exchange(isDiveNew_, false) && dives;
  const bool isStopped = std::exchange(isDiveStopped_, false) && !dives;
  if (isNew || isStopped || lodDiveMsg_->IsDive != dives) {
    Ref<Transform> place = Place();
    if (isStopped && place) diveTargetData_.TargetPos = place->position();
    float height = dives || !place ? diveTargetData_.TargetPos.y : place->localPosition().y;
    SendCameraDiveEvent(height, dives, isStopped, true);
    return true;
  }
  bool begins = isLongMove_ && !longMoveMsg_->IsMoving;
  if (begins) SendCamLongMoveEvent(true);
  return begins;
}

// Tells that a dive begins or ends. The rules hear the height of its goal ahead, and no
// other height on the way.
void SceneCameraController::SendCameraDiveEvent(float height, bool isDive, bool isStop,
                                                bool isSendUpdateLod) {
  LUA_METHOD(SendCameraDiveEvent, height, isDive, isStop, isSendUpdateLod);
  if (lodDiveMsg_->IsDive != isDive) GameUtility::UseHighFrameRate(isDive, !isDive);
  TellRules(LuaEventKey::CamDiveEvent, {height, isDive, diveTargetData_.IsUpOrDown});
  if (isDive) TellRules(LuaEventKey::SCENELODCHANGE, {diveTargetData_.Process, height});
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
