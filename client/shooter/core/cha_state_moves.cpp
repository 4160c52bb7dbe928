/*
 * Carries out a character's orders to walk and turn. ForcedMoveAndRotate turns standing event and
 * skill targets into this frame's step and heading, an event before a skill; Move and Turn then
 * hand them to the movers. A step lasts for one Move, while a heading stays until another replaces
 * it. Targets lie on the ground, and one within 0.1 of the origin counts as none.
 */
#include <cmath>

#include "client/shooter/core/bullet_launcher.h"
#include "client/shooter/core/cha_state.h"
#include "client/shooter/core/unit_move.h"
#include "client/shooter/core/unit_rotate.h"
#include "engine/motion/tween.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

constexpr float there = 0.1f;  // nearer counts as arrived

// Degrees from the z axis towards x: a way of (1, 0, 0) gives 90.
float Heading(Vec3 way) { return std::atan2(way.x, way.z) * engine::radiansToDegrees; }
Vec3 OnGround(Vec3 place) { return {place.x, 0, place.z}; }

}  // namespace

// Orders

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
  _eventMoveToOrder = OnGround(target);
  // A new order drops the callback of the one before without calling it.
  _eventMoveToCallBack = callBack;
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
  // Zero stands for no order, as ForcedMoveAndRotate checks.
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
  engine::lookTo(RotateNode(), point, duration)->onComplete(callBack);
}

void ChaState::ForcedMoveAndRotate() {
  LUA_METHOD(ForcedMoveAndRotate);
  Vec3 own = OnGround(transform->position());
  Vec3 way = _eventMoveToOrder - own;
  if (length(_eventMoveToOrder) > there && length(way) > there) {
    _bEventControlMove = true;
    OrderMoveBy(normalized(way) * _prop->GetMoveSpeed(0));
    return OrderRotateTo(Heading(way));
  }
  _eventMoveToOrder = {};
  _bEventControlMove = false;
  // Emptied before the call, so it runs once and may itself order the next event move without
  // losing that one's callback.
  std::exchange(_eventMoveToCallBack, {})();

  way = _skillMoveToOrder - own;
  if (length(_skillMoveToOrder) > there && length(way) > there && _skillMoveSpeed > 0) {
    OrderMoveBy(normalized(way) * _skillMoveSpeed);
    OrderRotateTo(Heading(way));
  } else {
    _skillMoveToOrder = {};
  }
  // Comes last to win over the heading of the skill move, so a skill can walk one way and face
  // another.
  if (_skillRotateToOrder != 0) _rotateToOrder = _skillRotateToOrder;
}

// Their steps

ChaState::Gait ChaState::Move(float deltaTime) {
  LUA_METHOD(Move, deltaTime);
  if (!_unitMove) return {};
  bool isOrdered = _moveByOrder != Vec3();
  if (isOrdered && _useLightSaber) SwitchLightsaber(false, true, true);
  Gait gait{isOrdered};
  // An event walks the character even where its state or weapon would hold it.
  if (!_bEventControlMove) {
    bool canMove = controlState().canMove;
    Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
    bool isHeld = IsAttacking() && weapon && !weapon->WeaponInfo()->canMoveInAttack;
    if (!canMove || isHeld) _moveByOrder = {};
    gait.moves = canMove && _moveByOrder != Vec3();
  }
  Vec3 local = normalized(transform->toLocal(transform->position() + _moveByOrder));
  gait.forward = local.z;
  gait.aside = local.x;

  Vec3 push;
  for (const auto& order : _additionalMove) push += order->VeloInTime(deltaTime);
  // Spent pushes go only after the sum, so their last share still counts.
  std::erase_if(_additionalMove, [](const auto& order) { return order->duration <= 0; });
  _unitMove->MoveBy(_moveByOrder, push);
  _unitMove->DoUpdate(deltaTime, Ref<ChaState>(this));
  _moveByOrder = {};
  return gait;
}

void ChaState::Turn(float deltaTime) {
  LUA_METHOD(Turn, deltaTime);
  if (!_unitRotate || !controlState().canRotate) return;
  // Within a multistage attack it turns only in the intervals.
  if (IsMultistageAttacking() && !IsInAttackInterval()) return;
  Ref<ChaState> target = GetAttackTarget();
  if (target && (IsAttacking() || IsFirePose()) && !_isSkilling) {
    Vec3 way = target->transform->position() - transform->position();
    // Kept in the order, so it goes on facing there once the target is gone.
    _rotateToOrder = toEuler(engine::lookRotation(way)).y;
  }
  _unitRotate->RotateTo(_rotateToOrder);
  _unitRotate->DoUpdate(deltaTime);
}

}  // namespace client::Vorn::ShootingGame
