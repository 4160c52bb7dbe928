#include <cmath>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/unit_move.h"
#include "client/shooter/characters/unit_rotate.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

constexpr float there = 0.1f;  // a goal that is nearer counts as reached
constexpr float patience = 1;  // seconds of standing still until a way is given up

// The next corner on the way around walls, or the goal itself where no such way is known.
Vec3 NextCorner(Vec3 from, Vec3 goal) {
  Vec3 corner;
  return ShootGameManager::Instance()->mapInfo->FindPath(from, goal, corner) ? corner : goal;
}

}  // namespace

// Orders to move and turn

void ChaState::OrderMoveBy(Vec3 move) {
  LUA_METHOD(OrderMoveBy, move);
  _moveByOrder = OnGround(move);
}
void ChaState::OrderRotateTo(float degree) {
  LUA_METHOD(OrderRotateTo, degree);
  _rotateToOrder = std::fmod(degree, 360.0f);
}
void ChaState::OrderEventMoveTo(Vec3 target, const Delegate<void()>& callBack) {
  LUA_METHOD(OrderEventMoveTo, target, callBack);
  if (IsDead || !IsInUse) return callBack();
  _eventMoveToOrder = OnGround(target);
  halt_ = {};
  engine::guarded("end of the last way", std::exchange(_eventMoveToCallBack, callBack));
  if (!IsLed()) return EndEventMove();  // (0, 0, 0) means that there is no place to go to
  // Some skills would take the character back to where they began. All others go on.
  Ref<BaseSkillObj> skill = busyWith;
  if (skill && skill->leadsHome) ShootSkillManager::Instance()->Fail(skill);
}
bool ChaState::IsLed() const {
  LUA_METHOD(IsLed);
  return length(_eventMoveToOrder) > there;
}
// Ends the way on which the script has sent the character, whether or not it has arrived.
void ChaState::EndEventMove() {
  LUA_METHOD(EndEventMove);
  _eventMoveToOrder = {};
  _bEventControlMove = false;
  halt_ = {};
  engine::guarded("end of a way", std::exchange(_eventMoveToCallBack, {}));
}
void ChaState::OrderSkillMoveTo(Vec3 target, float speed) {
  LUA_METHOD(OrderSkillMoveTo, target, speed);
  _skillMoveToOrder = OnGround(target);
  _skillMoveSpeed = speed;
}
void ChaState::ClearSkillMoveTo() {
  LUA_METHOD(ClearSkillMoveTo);
  OrderSkillMoveTo({}, 0);
}
void ChaState::OrderSkillRotateTo(float degree) {
  LUA_METHOD(OrderSkillRotateTo, degree);
  _skillRotateToOrder = degree;
}
void ChaState::ClearSkillRotateTo() {
  LUA_METHOD(ClearSkillRotateTo);
  _skillRotateToOrder = 0;
}
void ChaState::AddForceMove(const Ref<MovePreorder>& movePreorder) {
  LUA_METHOD(AddForceMove, movePreorder);
  _additionalMove.push_back(movePreorder);
}
void ChaState::RotateToDir(Vec3 point, float duration, const Delegate<void()>& callBack) {
  LUA_METHOD(RotateToDir, point, duration, callBack);
  if (!transform) return callBack();
  float degree = Heading(point - transform->position());
  auto turned = [this, degree, answer = answers_.Await(callBack),
                 life = ChaLife(Ref<ChaState>(this))] {
    if (life) OrderRotateTo(degree);  // keeps the direction after the turn
    answer();
  };
  if (!_unitRotate) return turned();  // without a model the turn follows when that has come
  _unitRotate->TurnTo(degree, duration, {this, turned});
}

// Takes the next step to where the level's script has sent the character. False when that way is
// over.
bool ChaState::WalkAsLed() {
  LUA_METHOD(WalkAsLed);
  if (!IsLed()) return false;
  float seconds = ShootGameManager::Instance()->StepTime(), speed = _prop->GetMoveSpeed(0),
        step = speed * seconds;
  Vec3 place = transform->position(), own = OnGround(place), next = _eventMoveToOrder;
  if (distance(own, next) <= std::max(there, step)) {
    transform->setPosition({next.x, place.y, next.z});
    return false;
  }
  // Whoever goes to and fro at a wall stands, too.
  bool stands = distance(own, halt_.place) <= speed * patience / 20;
  halt_ = {stands ? halt_.place : own, stands ? halt_.seconds + seconds : 0};
  if (halt_.seconds > patience) return false;
  // The script may lead others through walls, but not the player.
  bool isCorner = false;  // from which the way goes on
  if (IsMainPlayer()) {
    next = NextCorner(own, next);
    Vec3 after;
    isCorner = ShootGameManager::Instance()->mapInfo->FindPath(next, _eventMoveToOrder, after) &&
               distance(next, after) > there;
  }
  _bEventControlMove = true;
  // A character whom a wall keeps from the goal comes to rest there, and doesn't run to and fro.
  Vec3 way = next - own;
  OrderMoveBy(isCorner ? normalized(way) * speed
                       : clampLength(way / std::max(seconds, 0.001f), speed));
  OrderRotateTo(Heading(way));
  return true;
}

void ChaState::ForcedMoveAndRotate() {
  LUA_METHOD(ForcedMoveAndRotate);
  if (WalkAsLed()) return;
  EndEventMove();

  // The hero's pace eases from one step to the next. That of a skill doesn't, or he would run past
  // the goal and back.
  if (_unitMove && _skillMoveToOrder != Vec3()) _unitMove->lastMoveDistance = 0;
  Vec3 own = OnGround(transform->position());
  bool isUnderWay = length(_skillMoveToOrder) > there && distance(_skillMoveToOrder, own) > there;
  if (isUnderWay && _skillMoveSpeed > 0) {
    float seconds = std::max(ShootGameManager::Instance()->StepTime(), 0.001f);
    Vec3 way = NextCorner(own, _skillMoveToOrder) - own;
    // The character never runs past its goal.
    OrderMoveBy(clampLength(way / seconds, _skillMoveSpeed));
    if (way != Vec3()) OrderRotateTo(Heading(way));
  } else {
    _skillMoveToOrder = {};
    _skillMoveSpeed = 0;  // whoever is there does what he wants again
  }
  if (_skillRotateToOrder != 0) _rotateToOrder = _skillRotateToOrder;
}

}  // namespace client::Vorn::ShootingGame
