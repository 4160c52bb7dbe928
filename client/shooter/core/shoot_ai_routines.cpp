#include "client/shooter/core/shoot_ai_routines.h"

#include <array>

#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/core/cha_state.h"
#include "client/shooter/core/character_manager.h"
#include "client/shooter/core/input_manager.h"
#include "client/shooter/core/line_of_fire.h"
#include "client/shooter/core/shoot_ai_manager.h"
#include "client/shooter/core/shoot_game_manager.h"
#include "client/shooter/core/sides.h"
#include "client/shooter/core/unit_move.h"
#include "client/shooter/core/utils.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

Vec3 Place(const Ref<ChaState>& character) { return character->transform->position(); }
Ref<MapInfo> Map() { return ShootGameManager::Instance()->mapInfo; }

bool UsesSkill(const Ref<ChaState>& character) {
  if (!character->AICheckIsInAttackInterval()) return false;
  for (const auto& [id, skill] : character->skills) {
    Ref<BaseSkillObj> chosen = skill;
    if (chosen->info->skillType != static_cast<int>(ESkillType::AIActive)) continue;
    bool isReady = false;
    bool fine = engine::guarded({"skill", id}, [&] { isReady = chosen->MeetConditions(); });
    if (!fine) character->skills.erase(id);
    if (!isReady) continue;
    character->AIPlaySkill(chosen);
    return true;
  }
  return false;
}

void SetState(ChaState& character, EAIState state, bool on) {
  int bits = static_cast<int>(state);
  character.aiState = on ? character.aiState | bits : character.aiState & ~bits;
}

// Attacks its target while that is in reach, and answers whether it is. An attack ends when its target has left: it
// would go on where nobody stands any more.
bool Strikes(ChaState& character) {
  if (!character.AICheckAttackTargetDistnace()) {
    character.CancelAttack(false);
    return false;
  }
  character.StartAttack();
  return true;
}

// Steps to one side for as long as that is free, then to the other. Zero when both are blocked.
Vec3 SideStep(ChaState& character, Vec3 away, Vec3 offset) {
  Vec3 own = character.transform->position(), plus = normalized(Turned(away, 90)), minus = -plus;
  bool plusBlocked = Map()->CheckPosByRay(own, own + plus + offset);
  bool minusBlocked = Map()->CheckPosByRay(own, own + minus + offset);
  bool& left = character.autoBattleMoveLeft;
  if (left && plusBlocked && !minusBlocked)
    left = false;
  else if (!left && minusBlocked && !plusBlocked)
    left = true;
  if (left) return plusBlocked ? Vec3() : plus;
  return minusBlocked ? Vec3() : minus;
}

// A mate whose leader has gone away hunts nobody any more.
bool IsLeftBehind(const ChaState& mate) {
  constexpr float tooFar = 15;
  Ref<ChaState> leader = mate.GetFollowTarget();
  return leader && !leader->IsDead && distance(mate.transform->position(), Place(leader)) >= tooFar;
}

bool Touches(const Ref<ChaState>& one, const Ref<ChaState>& other) {
  return distance(Place(one), Place(other)) <=
         one->characterInfo.bodyRadius + other->characterInfo.bodyRadius;
}

void Hunt(const Ref<ChaState>& monster, bool attacks) {
  if (monster->AICheckIsDie()) return monster->AIPlayDie();
  if (!monster->AICheckIsInAttackInterval() || monster->IsSkilling() || UsesSkill(monster)) return;
  Ref<ChaState> target = monster->GetAttackTarget();
  if (!target || (!attacks && Touches(monster, target))) return monster->AIPlayIdle();
  if (!attacks || !Strikes(*monster)) monster->AIPlayMoveToAttackTarget();
}

// Drones hover behind the main player, one at each side.
void Hover(const Ref<ChaState>& drone, float side, float deltaTime) {
  if (drone->AICheckIsDie()) return drone->AIPlayDie();
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!player || drone->IsLed()) return;
  Ref<engine::Transform> leader = player->transform, own = drone->transform;
  Vec3 anchor = leader->position() - leader->forward() * 0.5f + leader->right() * (0.5f * side);
  Vec3 way = anchor - own->position();
  bool isFar = dot(way, way) > 5;
  float share = std::min(player->property()->GetMoveSpeed(0) * deltaTime, 1.0f);
  own->setPosition(isFar ? anchor : own->position() + way * share);
  if (!drone->GetAttackTarget()) {
    drone->OrderRotateTo(leader->eulerAngles().y);
    drone->CancelAttack(false);
  } else if (!Strikes(*drone)) {
    drone->beAttacked = 0;
  }
}

}  // namespace

// Enemies and towers

void ShootAIMonsterCommon::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAIMonsterCommon, Excute, chaState, deltaTime);
  Hunt(chaState, true);
}
void ShootAIMonsterOnlySkill::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAIMonsterOnlySkill, Excute, chaState, deltaTime);
  Hunt(chaState, false);
}
void ShootAITowerCommon::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAITowerCommon, Excute, chaState, deltaTime);
  if (chaState->AICheckIsDie()) return chaState->AIPlayDie();
  if (!chaState->AICheckIsInAttackInterval()) return;
  if (!chaState->GetAttackTarget()) return chaState->AIPlayIdle();
  Strikes(*chaState);
}

// Companions

bool ShootAITeammateUAV1::CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState) {
  LUA_STATIC(ShootAITeammateUAV1, CheckHasSomeAIState, chaState, aiState);
  return ShootAIManager::CheckHasSomeAIState(chaState, aiState);
}
void ShootAITeammateUAV1::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAITeammateUAV1, Excute, chaState, deltaTime);
  Hover(chaState, -1, deltaTime);
}
bool ShootAITeammateUAV2::CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState) {
  LUA_STATIC(ShootAITeammateUAV2, CheckHasSomeAIState, chaState, aiState);
  return ShootAIManager::CheckHasSomeAIState(chaState, aiState);
}
void ShootAITeammateUAV2::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAITeammateUAV2, Excute, chaState, deltaTime);
  Hover(chaState, 1, deltaTime);
}

bool ShootAITeammateCommon::CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState) {
  LUA_STATIC(ShootAITeammateCommon, CheckHasSomeAIState, chaState, aiState);
  return ShootAIManager::CheckHasSomeAIState(chaState, aiState);
}
void ShootAITeammateCommon::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAITeammateCommon, Excute, chaState, deltaTime);
  ChaState& own = *chaState;
  auto is = [&](EAIState state) { return CheckHasSomeAIState(chaState, state); };
  if (own.AICheckIsDie()) return own.AIPlayDie();
  if (own.IsSkilling() || own._skillMoveSpeed > 0) return;  // or on its way to a skill
  if (is(EAIState::Following)) {
    if (own.AICheckFollowTargetEnd()) SetState(own, EAIState::Following, false);
  } else if (is(EAIState::AttackFollowing) &&
             (own.AICheckFollowAttackTargetEnd() || IsLeftBehind(own))) {
    SetState(own, EAIState::AttackFollowing, false);
  }
  if (UsesSkill(chaState)) return;

  Ref<WeaponObj> weapon = own.GetCurrWeaponObj(false);
  bool shootsWalking = weapon && weapon->WeaponInfo()->canMoveInAttack;
  auto mayWalk = [&] { return shootsWalking || own.AICheckIsInAttackInterval(); };
  Ref<ChaState> leader = own.GetFollowTarget();
  if (leader && !leader->IsDead) {
    if (own.AICheckFollowTargetStart() && !is(EAIState::AttackFollowing)) {
      SetState(own, EAIState::Following, true);
    }
    if (is(EAIState::Following) && mayWalk()) own.AIPlayMoveToFollowTarget();
  }

  if (Ref<ChaState> target = own.GetAttackTarget()) {
    if (Strikes(own)) {
      bool stands = !is(EAIState::Following) && !is(EAIState::AttackFollowing);
      if (shootsWalking && stands && own.beAttacked > 0 && leader) {
        Vec3 away = Place(chaState) - Place(leader);
        own.beAttacked = std::min(own.beAttacked, length(away) / 10 * 2);
        Vec3 step = SideStep(own, away, {});
        if (step != Vec3()) own.AIMoveTo(Place(chaState) + step, false);
      }
    } else {
      own.beAttacked = 0;
      bool mayHunt = !is(EAIState::Following) && !IsKeptFrom(own, *target);
      SetState(own, EAIState::AttackFollowing, mayHunt);
    }
    if (is(EAIState::AttackFollowing) && mayWalk()) own.AIPlayMoveToAttackTarget();
  }
  if (is(EAIState::AttackFollowing) || is(EAIState::Following)) return;
  if (!own.GetAttackTarget()) own.AIPlayIdle();
}

// The hero on its own

namespace {

// How far it reaches, from its middle to that of its target.
float Reach(const ChaState& one, const ChaState& target) {
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  return (weapon ? weapon->WeaponInfo()->attackDistance : 0) + one.characterInfo.bodyRadius +
         target.characterInfo.bodyRadius;
}

// Keeps its distance from an enemy: backs off when it is near, comes closer when it is far, and steps aside when
// it is hurt. Whoever reaches less than 6 units stays nearer.
Vec3 Evade(ChaState& memory, Vec3 own, Vec3 enemy, float reach) {
  Vec3 away = own == enemy ? memory.autoBattleLastDir : normalized(own - enemy), step;
  float apart = distance(own, enemy), scale = std::min(reach / 6, 1.0f);
  // Past the enemy, unless that stands at a wall.
  if (memory.autoBattleMoveFront &&
      (dot(away, memory.autoBattleLastDir) < 0 || Map()->CheckPosByRay(own, own - away)))
    memory.autoBattleMoveFront = false;
  memory.autoBattleLastDir = away;
  if (memory.autoBattleMoveFront) {
    step -= away;
  } else {
    if (apart < 3 * scale || memory.autoBattleMoveBack) {
      if (Map()->CheckPosByRay(own, own + away)) {
        memory.autoBattleMoveFront = true;
      } else {
        step += away;
        memory.autoBattleMoveBack = true;
      }
    }
    if (apart > 5 * scale) memory.autoBattleMoveBack = false;
    if (apart > std::min(reach, 8.0f)) step -= away;
  }
  if (apart > 1 && memory.beAttacked > 0) step += SideStep(memory, away, step);
  return own + step;
}

// To where its muzzle is at either side.
Vec3 Aside(Vec3 way) { return normalized(Turned(way, 90)) * 0.5f; }
bool HitsFrom(Vec3 place, const ChaState& player, const ChaState& enemy) {
  Vec3 aside = Aside(enemy.transform->position() - place);
  return !IsLineOfFireWalled(player, enemy, place) &&
         std::ranges::none_of(std::array{place, place + aside, place - aside},
                              [&](Vec3 from) { return IsWalledFrom(from, enemy); });
}

bool IsOnGround(Vec3 place) {
  auto nearest = engine::Navigation::nearest(place, 1);
  return nearest && distance(OnGround(*nearest), OnGround(place)) < 0.05f;
}

// Near an enemy who stands at a wall, where shots at it pass; from afar where only they do, as through a closed gate.
// The same one from wherever the player comes, so that it gets there.
std::optional<Vec3> PlaceToShoot(const ChaState& player, const ChaState& enemy) {
  Vec3 own = player.transform->position(), there = enemy.transform->position();
  float reach = Reach(player, enemy);
  bool isNear = engine::Navigation::connects(own, there);
  for (float degrees = 0; degrees < 360; degrees += isNear ? 30 : 10) {
    Vec3 away = Turned(Vec3::forward, degrees), aside = Aside(away);
    Vec3 place = there + away * (isNear ? std::min(reach / 2, 3.0f) : reach * 0.8f);
    bool hasRoom = IsOnGround(place) && !Map()->CheckPosByRay(place, place + aside) &&
                   !Map()->CheckPosByRay(place, place - aside);
    if (hasRoom && HitsFrom(place, player, enemy) && engine::Navigation::connects(own, place))
      return place;
  }
  return {};
}

// Evades while it fires. Nowhere on the way it may lose sight of the enemy, but it doesn't stay on top of one.
Vec3 EvadeFiring(const Ref<ChaState>& player, ChaState& memory, const Ref<ChaState>& enemy) {
  Vec3 own = Place(player), goal = Evade(memory, own, Place(enemy), Reach(*player, *enemy));
  auto hitsFrom = [&](Vec3 place) { return HitsFrom(place, *player, *enemy); };
  if (Touches(player, enemy) || (hitsFrom(lerp(own, goal, 0.25f)) && hitsFrom(goal))) return goal;
  return hitsFrom(own) ? own : PlaceToShoot(*player, *enemy).value_or(own);
}

// Towards its target or the first enemy whom it can reach, or along the way of the level. At its end, as near as
// possible to an enemy.
Vec3 Explore(ChaState& memory, Vec3 own, const Ref<ChaState>& target) {
  Ref<ChaState> first;
  auto reaches = [&](const Ref<ChaState>& enemy) {
    bool isFoe = enemy && !enemy->IsCannotBeSelected() && IsFoe(Ref<ChaState>(&memory), enemy);
    if (isFoe && !first) first = enemy;
    return isFoe && engine::Navigation::connects(own, Place(enemy));
  };
  if (reaches(target)) return Place(target);
  Ref<CharacterManager> characters = CharacterManager::Instance();
  if (Ref<ChaState> chosen = characters->HasEnemy()) {
    if (reaches(chosen)) return Place(chosen);
    auto other = std::ranges::find_if(characters->enemysChars, reaches);
    if (other != characters->enemysChars.end()) return Place(*other);
  }
  const std::vector<Vec3>& way = Map()->levelInfo->autoBattleMovePos;
  size_t next = memory.autoBattleMoveToIndex;
  if (next >= way.size()) return first ? Place(first) : own;
  if (distance(OnGround(own), OnGround(way[next])) < 1) ++memory.autoBattleMoveToIndex;
  return way[next];
}

}  // namespace

void ShootAIMainPLayerAutoBattle::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAIMainPLayerAutoBattle, Excute, chaState, deltaTime);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!player) return;
  Vec3 own = Place(player), goal;
  Ref<ChaState> target = player->GetAttackTarget();
  bool isWalled = target && (IsWalledFrom(own, *target) || IsLineOfFireWalled(*player, *target));
  // Behind a wall it is awaited while it hunts the player, unless it is locked in or strikes from there.
  auto comes = [&] {
    auto type = static_cast<EAIType>(target->AIType());
    return target->AIEnabled && target->GetAttackTarget() == player &&
           type != EAIType::TowerCommon && engine::Navigation::connects(own, Place(target)) &&
           !target->AICheckAttackTargetDistnace();
  };
  bool isEngaged = target && (!isWalled || comes());
  if (isEngaged && !isWalled) {
    player->StartAttack();
    goal = EvadeFiring(player, *chaState, target);
  } else if (isEngaged) {
    goal = Evade(*chaState, own, Place(target), Reach(*player, *target));
  } else {
    auto place = target ? PlaceToShoot(*player, *target) : std::nullopt;
    goal = place ? *place : Explore(*chaState, own, target);
  }
  Vec3 corner = own, next;
  Map()->FindPath(own, goal, corner);
  Vec3 way = OnGround(corner - own);
  float step = player->property()->GetMoveSpeed(0) * deltaTime;
  bool isLast = length(way) <= step &&
                (!Map()->FindPath(corner, goal, next) || distance(OnGround(corner), next) <= step);
  if (!isLast) {
    InputManager::Instance()->Move(normalized(way));
  } else if (length(way) > 0.01f) {
    player->_unitMove->lastMoveDistance = 0;  // or it would run past the goal and back
    InputManager::Instance()->Move(way / step);
  }
  if (!isEngaged || isWalled) player->CancelAttack(false);
}

}  // namespace client::Vorn::ShootingGame
