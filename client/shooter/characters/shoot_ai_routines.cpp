/*
 * Decides in each call what one character does: die, perform a skill, attack, walk or stand idle.
 * Monsters share Hunt and drones share Hover, while towers and teammates have their own order of
 * checks. Strikes and UsesSkill act and also answer whether they did, and callers choose the next
 * step by that. Teammates keep the bits Following and AttackFollowing in aiState between calls,
 * which decide whether they walk to the leader or to the target.
 */
#include "client/shooter/characters/shoot_ai_routines.h"

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/frame/frame_rate.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

bool Touches(const Ref<ChaState>& one, const Ref<ChaState>& other) {
  return distance(PlaceOf(one), PlaceOf(other)) <=
         one->characterInfo.bodyRadius + other->characterInfo.bodyRadius;
}

// Keeps to the side remembered in autoBattleMoveLeft while it is free, and changes it only if the
// other one has room for roomToTurn, so that the character doesn't swing to and fro. A zero vector
// means that neither side will do.
Vec3 SideStep(ChaState& character, Vec3 away, Vec3 offset) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Vec3 own = character.transform->position(), plus = normalized(Turned(away, 90)), minus = -plus;
  auto isFree = [&](Vec3 side, float steps) {  // sliding along a wall counts as free
    Vec3 end;
    map->FixTargetPosition(own, 0, own + (side + offset) * steps, 0, false, end);
    // A single step is free if more than 0.5 of it remains along the side after the map has
    // corrected the end.
    return dot(end - own, side) > steps - 0.5f;
  };
  bool& left = character.autoBattleMoveLeft;
  Vec3 side = left ? plus : minus;
  if (isFree(side, 1)) return side;
  if (!isFree(-side, roomToTurn)) return {};
  left = !left;
  return -side;
}

namespace {

// Starts the first ready skill of the type AIActive, so the order of the skills decides between
// several.
bool UsesSkill(const Ref<ChaState>& character) {
  if (!character->AICheckIsInAttackInterval()) return false;
  for (const auto& [id, skill] : character->skills) {
    Ref<BaseSkillObj> chosen = skill;
    if (!Is(chosen->info->skillType, ESkillType::AIActive)) continue;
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
  // Other bits stay as they are: 24 without Following, which is 8, leaves 16.
  character.aiState = on ? character.aiState | bits : character.aiState & ~bits;
}

// Attacks the target while it is in reach, and answers whether it is. The attack ends when the
// target has left, or it would go on where nobody stands any more.
bool Strikes(ChaState& character) {
  if (!character.AICheckAttackTargetDistnace()) {
    character.CancelAttack(false);
    return false;
  }
  character.StartAttack();
  return true;
}

// Whether a teammate's leader has gone so far away that the teammate must stop hunting.
bool IsLeftBehind(const ChaState& mate) {
  constexpr float tooFar = 15;
  Ref<ChaState> leader = mate.GetFollowTarget();
  return leader && !leader->IsDead &&
         distance(mate.transform->position(), PlaceOf(leader)) >= tooFar;
}

void Hunt(const Ref<ChaState>& monster, bool attacks) {
  if (monster->AICheckIsDie()) return monster->AIPlayDie();
  // UsesSkill comes last because it may start a skill, and a monster that has just started one
  // does nothing else in this call.
  if (!monster->AICheckIsInAttackInterval() || monster->IsSkilling() || UsesSkill(monster)) return;
  Ref<ChaState> target = monster->GetAttackTarget();
  // A monster that only uses skills walks up until the bodies touch, and then stands.
  if (!target || (!attacks && Touches(monster, target))) return monster->AIPlayIdle();
  if (!attacks || !Strikes(*monster)) monster->AIPlayMoveToAttackTarget();
}

// Drones hover behind the main player, one at each side.
void Hover(const Ref<ChaState>& drone, float side, float deltaTime) {
  if (drone->AICheckIsDie()) return drone->AIPlayDie();
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!player || drone->IsLed()) return;
  Ref<engine::Transform> leader = player->transform, own = drone->transform;
  // With side -1 this is half a unit behind the player and half a unit to the left.
  Vec3 anchor = leader->position() - leader->forward() * 0.5f + leader->right() * (0.5f * side);
  Vec3 way = anchor - own->position();
  // This compares the squared distance, so the drone jumps to its place from about 2.24 units on.
  bool isFar = dot(way, way) > 5;
  float share =
      engine::approach(player->property()->GetMoveSpeed(0) * engine::tunedFrame, deltaTime);
  // The way is measured anew in each call, so the drone slows down as it comes near.
  own->setPosition(isFar ? anchor : own->position() + way * share);
  if (!drone->GetAttackTarget()) {
    drone->OrderRotateTo(leader->eulerAngles().y);
    drone->CancelAttack(false);
  } else if (!Strikes(*drone)) {
    drone->beAttacked = 0;
  }
}

}  // namespace

// Routines of enemies and towers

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

// Routines of companions

void ShootAITeammateUAV1::Excute(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAITeammateUAV1, Excute, chaState, deltaTime);
  Hover(chaState, -1, deltaTime);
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
  // The teammate performs a skill, or is on its way to one.
  if (own.IsSkilling() || own._skillMoveSpeed > 0) return;
  // States end before new ones start, so a teammate whose hunt IsLeftBehind has just called off
  // can turn to its leader in the same call. This routine doesn't switch on Following or
  // AttackFollowing while the other one is on.
  if (is(EAIState::Following)) {
    if (own.AICheckFollowTargetEnd()) SetState(own, EAIState::Following, false);
  } else if (is(EAIState::AttackFollowing) &&
             (own.AICheckFollowAttackTargetEnd() || IsLeftBehind(own))) {
    SetState(own, EAIState::AttackFollowing, false);
  }
  if (UsesSkill(chaState)) return;

  Ref<WeaponObj> weapon = own.GetCurrWeaponObj(false);
  bool shootsWalking = weapon && weapon->WeaponInfo()->canMoveInAttack;
  // With a weapon that can't be fired while walking, the teammate walks only when the attack
  // interval allows it.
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
        Vec3 away = PlaceOf(chaState) - PlaceOf(leader);
        // The limit is a fifth of the distance to the leader: 5 units allow 1, and close to him
        // hardly anything is left.
        own.beAttacked = std::min(own.beAttacked, length(away) / 10 * 2);
        Vec3 step = SideStep(own, away, {});
        if (step != Vec3()) own.AIMoveTo(PlaceOf(chaState) + step, false);
      }
    } else {
      own.beAttacked = 0;
      // This also ends a hunt when a wall keeps the target away for good, so that the teammate
      // doesn't run against it.
      bool mayHunt = !is(EAIState::Following) && !IsKeptFrom(own, *target);
      SetState(own, EAIState::AttackFollowing, mayHunt);
    }
    if (is(EAIState::AttackFollowing) && mayWalk()) own.AIPlayMoveToAttackTarget();
  }
  if (is(EAIState::AttackFollowing) || is(EAIState::Following)) return;
  // A teammate that still has a target isn't set to idle, as Strikes may just have started its
  // attack.
  if (!own.GetAttackTarget()) own.AIPlayIdle();
}

}  // namespace client::Vorn::ShootingGame
