/*
 * Answers what a character's AI asks and carries out the moves it decides on. Pursuing a target
 * and following a leader both ask the map for the next corner of a path and hand it to AIMoveTo,
 * which turns it into an order for one frame, so they have to be called again for each step. The
 * follower aims at a place beside its leader, kept in `followOffset`, which the distance checks
 * use as well.
 */
#include <cmath>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

int ChaState::AIType() {
  LUA_GET(AIType);
  // -1 means that no type has been chosen in this life; the configured one is then taken at the
  // first question.
  if (aiType == -1) aiType = characterInfo.aiType;
  return aiType;
}
void ChaState::AIType(int type) {
  LUA_SET(AIType, type);
  if (AIType() == type) return;
  aiType = type;
  aiState = 0;
  CancelAttack(false);  // ends what the former AI has begun
}
void ChaState::SetAIEnable(bool enable) {
  LUA_METHOD(SetAIEnable, enable);
  bool wasEnabled = std::exchange(AIEnabled, enable);
  // Only switching a running AI off has an effect beyond the flag.
  if (!wasEnabled || enable) return;
  IsMainPlayer() ? CancelAttack(false) : Rest();  // only the player walks on without an AI
}
bool ChaState::AICheckIsDie() const {
  LUA_METHOD(AICheckIsDie);
  return IsDead;
}
bool ChaState::AICheckIsInAttackInterval() const {
  LUA_METHOD(AICheckIsInAttackInterval);
  return IsInAttackInterval();
}

bool ChaState::AIPlaySkill(const Ref<BaseSkillObj>& skillObj) {
  LUA_METHOD(AIPlaySkill, skillObj);
  ShootSkillManager::Instance()->PlaySkill(skillObj);
  return false;
}
void ChaState::AIPlayDie() {
  LUA_METHOD(AIPlayDie);
  // If the model is still missing, SetView shows the death once it arrives.
  if (_unitAnim) _unitAnim->SetIsDead(true, _burningDeath);
}
void ChaState::AIPlayIdle() {
  LUA_METHOD(AIPlayIdle);
  _moveByOrder = {};
  CancelAttack(false);
  if (!IsDead && _unitAnim) _unitAnim->SetIsDead(false, false);
}

// Moves that an AI orders

void ChaState::AIMoveTo(Vec3 point, bool cancelAttack) {
  LUA_METHOD(AIMoveTo, point, cancelAttack);
  // The level's script goes before the AI.
  if (IsLed()) return;
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  // A weapon that can't be used on the move ends the attack even if the caller wants to keep it.
  if (cancelAttack || (weapon && !weapon->WeaponInfo()->canMoveInAttack)) CancelAttack(false);
  float speed = _prop->GetMoveSpeed(0);
  Vec3 way = point - transform->position();
  // A point nearer than one step is taken at once, or the character would overshoot it. At speed 5
  // and a step of 0.02 seconds that is within 0.1.
  if (length(way) < speed * ShootGameManager::Instance()->StepTime()) {
    transform->setPosition(point);
    _moveByOrder = {};
    return;
  }
  OrderMoveBy(normalized(way) * speed);
  OrderRotateTo(Heading(_moveByOrder));
}

void ChaState::AIPlayMoveToAttackTarget() {
  LUA_METHOD(AIPlayMoveToAttackTarget);
  Ref<ChaState> target = GetAttackTarget();
  if (!target) return;
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Vec3 own = transform->position(), goal = PlaceOf(target), corner;
  // Without a weapon the character stops when it touches its target, since nothing else stops it.
  bool touches = distance(own, goal) <= characterInfo.bodyRadius + target->characterInfo.bodyRadius;
  if (touches && !GetCurrWeaponObj(false)) return;
  if (!map->FindPath(own, goal, corner)) {
    // The middle of the target may be out of reach, so its near edge is tried: from 0 towards a
    // target at 10 with radius 2, the goal becomes 8. If that fails too, no move is ordered.
    goal += normalized(own - goal) * target->characterInfo.bodyRadius;
    if (!map->FindPath(own, goal, corner)) return;
  }
  AIMoveTo(corner, false);
}

void ChaState::AIPlayMoveToFollowTarget() {
  LUA_METHOD(AIPlayMoveToFollowTarget);
  Ref<ChaState> leader = followTarget;
  if (!leader || IsLed()) return;
  constexpr float tooFar = 15;
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Vec3 own = transform->position(), center = PlaceOf(leader), corner;
  if (distance(own, center) >= tooFar) {
    Vec3 beside = center + leader->GetRandomOffsetPos(own);
    // A follower left too far behind is put beside its leader, or right on the leader's place if
    // the ray check reports a hit.
    return transform->setPosition(map->CheckPosByRay(center, beside) ? center : beside);
  }
  // An offset on the far side would lead the follower past its leader. Then, or without a path, a
  // new one is drawn below and the walk waits for the next call.
  bool isOnItsSide = dot(own - center, followOffset) > 0;
  if (isOnItsSide && map->FindPath(own, center + followOffset, corner)) {
    return AIMoveTo(corner, !GetAttackTarget());
  }
  followOffset = leader->GetRandomOffsetPos(own);
}

// Following a leader

float ChaState::DistanceToFollowed() const {
  LUA_METHOD(DistanceToFollowed);
  Ref<ChaState> leader = followTarget;
  if (!leader) return 0;
  Vec3 goal = OnGround(PlaceOf(leader)) + followOffset;
  // Measures the gap between the bodies, less the length of the offset: 5 from the goal, with
  // radii of 0.5 each and an offset of 1, leaves 3. It can be negative.
  return distance(OnGround(transform->position()), goal) - characterInfo.bodyRadius -
         leader->characterInfo.bodyRadius - length(followOffset);
}

bool ChaState::AICheckFollowTargetStart() const {
  LUA_METHOD(AICheckFollowTargetStart);
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  // A weapon that pins its user down delays the start until the attack is over.
  if (!IsInAttackInterval() && weapon && !weapon->WeaponInfo()->canMoveInAttack) return false;
  return DistanceToFollowed() >
         (GetAttackTarget() ? aiFollowOuterDistanceHasAttackTarget : aiFollowOuterDistance);
}
bool ChaState::AICheckFollowTargetEnd() const {
  LUA_METHOD(AICheckFollowTargetEnd);
  // Starting uses the outer distances and ending the inner ones, so a follower between the two
  // doesn't keep switching.
  return DistanceToFollowed() <=
         (GetAttackTarget() ? aiFollowInnerDistanceHasAttackTarget : aiFollowInnerDistance);
}
bool ChaState::AICheckFollowAttackTargetEnd() {
  LUA_METHOD(AICheckFollowAttackTargetEnd);
  Ref<ChaState> target = GetAttackTarget();
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (!target || target->IsCannotBeSelected() || !weapon) return true;
  Vec3 own = transform->position(), other = PlaceOf(target);
  // Being near isn't enough: without a clear shot the pursuit goes on.
  if (!CanHit(*this, *target, own)) return false;
  float apart = distance(OnGround(own), OnGround(other)) - characterInfo.bodyRadius -
                target->characterInfo.bodyRadius;
  return weapon->WeaponInfo()->pursuitDistance >= apart;
}

void ChaState::SetFollowTarget(const Ref<ChaState>& target) {
  LUA_METHOD(SetFollowTarget, target);
  // Picks a place on the side where the follower already stands.
  if (target && transform) followOffset = target->GetRandomOffsetPos(transform->position());
  followTarget = target;
}
Ref<ChaState> ChaState::GetFollowTarget() const {
  LUA_METHOD(GetFollowTarget);
  return followTarget;
}

Vec3 ChaState::GetRandomOffsetPos(Vec3 position) {
  LUA_METHOD(GetRandomOffsetPos, position);
  if (offsetPosList.empty()) {
    // Steps of 12 degrees give 30 directions, built once and kept with the model.
    for (float degrees = 0; degrees < 360; degrees += 12) {
      offsetPosList.push_back(Turned(Vec3::forward, degrees));
    }
  }
  std::vector<Vec3> near;
  for (Vec3 way : offsetPosList) {
    // Keeps the directions within 90 degrees of the way to `position`; straight ahead leaves 15 of
    // them, from -84 to 84 degrees. A zero `position` means that any side will do.
    if (position == Vec3() || dot(position - transform->position(), way) >= 0) near.push_back(way);
  }
  return near.empty() ? Vec3() : near[engine::Random::range(0, static_cast<int>(near.size()) - 1)];
}

}  // namespace client::Vorn::ShootingGame
