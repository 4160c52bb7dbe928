// How the hero fights by itself: it attacks enemies whom it can hit, goes to where it can hit
// others, and else follows the way of the level.
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/characters/shoot_ai_routines.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/characters/unit_move.h"
#include "client/shooter/controls/input_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

Ref<MapInfo> Map() { return ShootGameManager::Instance()->mapInfo; }

// How far a character's weapon reaches, from its middle to that of its target.
float Reach(const ChaState& one, const ChaState& target) {
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  return (weapon ? weapon->WeaponInfo()->attackDistance : 0) + one.characterInfo.bodyRadius +
         target.characterInfo.bodyRadius;
}

// Keeps the hero's distance from an enemy: it backs off when it is near, comes closer when it is
// far, and steps aside when it is hurt. With a weapon that reaches less than 6 units it stays
// nearer.
Vec3 Evade(ChaState& player, const ChaState& enemy) {
  Vec3 own = player.transform->position(), there = enemy.transform->position(), step;
  Vec3 away = own == there ? player.autoBattleLastDir : normalized(own - there);
  float reach = Reach(player, enemy), apart = distance(own, there);
  float scale = std::min(reach / 6, 1.0f);
  // With a wall behind it, the hero runs past the enemy, until it has passed or the enemy stands at
  // a wall himself.
  if (player.autoBattleMoveFront &&
      (dot(away, player.autoBattleLastDir) < 0 || Map()->CheckPosByRay(own, own - away)))
    player.autoBattleMoveFront = false;
  player.autoBattleLastDir = away;
  if (player.autoBattleMoveFront) {
    step -= away;
  } else {
    if (apart < 3 * scale || player.autoBattleMoveBack) {
      if (Map()->CheckPosByRay(own, own + away)) {
        player.autoBattleMoveFront = !Map()->CheckPosByRay(own, own - away * roomToTurn);
      } else {
        step += away;
        player.autoBattleMoveBack = true;
      }
    }
    if (apart > 5 * scale) player.autoBattleMoveBack = false;
    if (apart > std::min(reach, 8.0f)) step -= away;
  }
  if (apart > 1 && player.beAttacked > 0) step += SideStep(player, away, step);
  return own + step;
}

bool IsOnGround(Vec3 place) {
  auto nearest = engine::Navigation::nearest(place, 1);
  return nearest && distance(OnGround(*nearest), OnGround(place)) < 0.05f;
}

// A place from which the hero can hit an enemy behind a wall. It lies near the enemy if a way leads
// there, and far from him if only shots pass, as through a closed gate. The place is the same from
// wherever the hero comes, so that it gets there.
std::optional<Vec3> PlaceToShoot(ChaState& player, const ChaState& enemy) {
  Vec3 own = player.transform->position(), there = enemy.transform->position();
  float reach = Reach(player, enemy);
  bool isNear = engine::Navigation::connects(own, there);
  for (float degrees = 0; degrees < 360; degrees += isNear ? 30 : 10) {
    Vec3 away = Turned(Vec3::forward, degrees), aside = Turned(away, 90) * 0.5f;
    Vec3 place = there + away * (isNear ? std::min(reach / 2, 3.0f) : reach * 0.8f);
    bool hasRoom = IsOnGround(place) && !Map()->CheckPosByRay(place, place + aside) &&
                   !Map()->CheckPosByRay(place, place - aside);
    if (hasRoom && CanHit(player, enemy, place) && engine::Navigation::connects(own, place))
      return place;
  }
  return {};
}

// Where the hero moves while it fires. Nowhere on the way it may lose sight of the enemy, but it
// doesn't stay on top of one.
Vec3 EvadeFiring(const Ref<ChaState>& player, const Ref<ChaState>& enemy) {
  Vec3 own = PlaceOf(player), goal = Evade(*player, *enemy);
  auto hitsFrom = [&](Vec3 place) { return CanHit(*player, *enemy, place); };
  if (Touches(player, enemy) || (hitsFrom(lerp(own, goal, 0.25f)) && hitsFrom(goal))) return goal;
  return hitsFrom(own) ? own : PlaceToShoot(*player, *enemy).value_or(own);
}

// Where the hero goes without anybody to hit: to its target or the first enemy whom it can reach,
// or along the way of the level. At the end of that way it goes as near as possible to an enemy.
Vec3 Explore(const Ref<ChaState>& player, const Ref<ChaState>& target) {
  Vec3 own = PlaceOf(player);
  Ref<ChaState> first;
  auto reaches = [&](const Ref<ChaState>& enemy) {
    bool isFoe = enemy && !enemy->IsCannotBeSelected() && IsFoe(player, enemy);
    if (isFoe && !first) first = enemy;
    return isFoe && engine::Navigation::connects(own, PlaceOf(enemy));
  };
  if (reaches(target)) return PlaceOf(target);
  Ref<CharacterManager> characters = CharacterManager::Instance();
  if (Ref<ChaState> chosen = characters->HasEnemy()) {
    if (reaches(chosen)) return PlaceOf(chosen);
    auto other = std::ranges::find_if(characters->enemysChars, reaches);
    if (other != characters->enemysChars.end()) return PlaceOf(*other);
  }
  const std::vector<Vec3>& way = Map()->levelInfo->autoBattleMovePos;
  size_t next = player->autoBattleMoveToIndex;
  if (next >= way.size()) return first ? PlaceOf(first) : own;
  if (distance(OnGround(own), OnGround(way[next])) < 1) ++player->autoBattleMoveToIndex;
  return way[next];
}

}  // namespace

void ShootAIMainPLayerAutoBattle::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAIMainPLayerAutoBattle, Excute, chaState, deltaTime);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!player) return;
  Vec3 own = PlaceOf(player), goal;
  Ref<ChaState> target = player->GetAttackTarget();
  bool isWalled = target && !CanHit(*player, *target, own);
  // The hero waits for an enemy behind a wall who is coming for it. One who is locked in, or
  // strikes from there, doesn't come.
  auto comes = [&] {
    auto type = static_cast<EAIType>(target->AIType());
    return target->AIEnabled && target->GetAttackTarget() == player &&
           type != EAIType::TowerCommon && engine::Navigation::connects(own, PlaceOf(target)) &&
           !target->AICheckAttackTargetDistnace();
  };
  bool isEngaged = target && (!isWalled || comes());
  if (isEngaged && !isWalled) {
    player->StartAttack();
    goal = EvadeFiring(player, target);
  } else if (isEngaged) {
    goal = Evade(*player, *target);
  } else {
    auto place = target ? PlaceToShoot(*player, *target) : std::nullopt;
    goal = place ? *place : Explore(player, target);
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
    player->_unitMove->lastMoveDistance = 0;  // otherwise the hero runs past the goal and back
    InputManager::Instance()->Move(way / step);
  }
  if (!isEngaged || isWalled) player->CancelAttack(false);
}

}  // namespace client::Vorn::ShootingGame
