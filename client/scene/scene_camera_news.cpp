// What is told of the camera's directed moves.
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/scene_camera_controller.h"
#include "engine/base/log.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;

void SceneCameraController::TellEnds() {
  LUA_METHOD(TellEnds);
  Tell(false);
}
void SceneCameraController::TellMoves() {
  LUA_METHOD(TellMoves);
  Tell(true);
}

// Whoever hears something may send or stop the camera, of which the next ones hear. Two who want it back whenever they
// lose it would go on for ever: the others hear it in the next frame.
void SceneCameraController::Tell(bool moves) {
  LUA_METHOD(Tell, moves);
  tellsMoves_ = tellsMoves_ || moves;
  if (std::exchange(isTelling_, true)) return;
  bool hasMore = true;
  for (int most = 10; most > 0 && hasMore; --most) {
    engine::guarded("moves of a camera",
                    [&] { hasMore = (tellsMoves_ && TellNextMove()) || TellNextEnd(); });
  }
  isTelling_ = tellsMoves_ = false;
}

bool SceneCameraController::TellNextEnd() {
  LUA_METHOD(TellNextEnd);
  if (ends_.empty()) return false;
  Delegate<void()> told = std::move(ends_.front());
  ends_.pop_front();
  told();
  return true;
}

// What differs from what was told last, ends first. Each glide that was stopped counts as a dive.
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

// The rules hear the height of the goal ahead, and no other one on the way.
void SceneCameraController::SendCameraDiveEvent(float height, bool isDive, bool isStop,
                                                bool isSendUpdateLod) {
  LUA_METHOD(SendCameraDiveEvent, height, isDive, isStop, isSendUpdateLod);
  if (lodDiveMsg_->IsDive != isDive) GameUtility::UseHighFrameRate(isDive, !isDive);
  const LodTargetData dive = diveTargetData_;
  lodDiveMsg_->IsDive = isDive;
  lodDiveMsg_->IsStop = isStop;
  lodDiveMsg_->TargetPos = dive.TargetPos;
  EventManager::Instance()->PostMessage(EEventType::CamDiveEvent, lodDiveMsg_);
  SendNeedUpdateLod();
  Ref<LuaEventManager> rules = LuaEventManager::Instance();
  rules->SendSpecialEventToLua(LuaEventKey::CamDiveEvent, {height, isDive, dive.IsUpOrDown});
  if (isDive) rules->SendSpecialEventToLua(LuaEventKey::SCENELODCHANGE, {dive.Process, height});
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
