/*
 * Makes soldiers turn to their enemy before they attack. PlayAttack only raises turnsToAttack;
 * FightLogicTick, run over and over, finds the enemy, turns the soldier a step, and calls Attack
 * once he is faced. BodySoldier chooses clips for aircraft and for following, while FlySoldier
 * puts take-off and landing clips between idle and run. lastPlay_ holds what was ordered, and
 * lastPlayType_ the clip last asked for, which may be a transition.
 */
#include "client/battle/soldiers/actors/turning_soldier.h"

#include "client/core/timers/timer_system.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client {

// Only notes the attack, which waits until the soldier faces his enemy. A model that comes
// meanwhile stands still.
void TurningSoldier::PlayAttack() {
  LUA_METHOD(PlayAttack);
  if (!roleController_) lastPlayType_ = AnimType::Idle;
  lastPlay_ = AnimType::Attack;
  fight_.turnsToAttack = true;
}

void TurningSoldier::UpdateMoveDir(engine::Vec3 dir) {
  LUA_METHOD(UpdateMoveDir, dir);
  // While the fight decides the direction, a turn along the path would work against SetFrightDir.
  if (!IsFightTurn()) RoleActor::UpdateDir(dir);
}

void TurningSoldier::FightLogicTick() {
  LUA_METHOD(FightLogicTick);
  FindEnmySolider();
  // The order matters: SetFrightDir does the turning, so it has to run even when no attack is
  // waiting.
  if (!IsFightTurn() || !SetFrightDir() || !fight_.turnsToAttack) return;
  fight_.turnsToAttack = false;
  Attack();
}

BodySoldier::BodySoldier() { LUA_CONSTRUCTOR(BodySoldier); }

bool BodySoldier::IsFightTurn() const {
  LUA_METHOD(IsFightTurn);
  using State = GameDefine::ArmRState;
  // On the move, only a soldier who follows looks at his enemy; the others look where they go.
  return rStage_ == State::IN_FIGHT || (rStage_ == State::FightMove && fight_.follows);
}

void BodySoldier::PlayIdle() {
  LUA_METHOD(PlayIdle);
  lastPlay_ = AnimType::Idle;
  Soldier::PlayIdle();
}

void BodySoldier::PlayWalk() {
  LUA_METHOD(PlayWalk);
  lastPlay_ = AnimType::Run;
  if (!fight_.isOn || !fight_.follows) return Soldier::PlayWalk();
  // The walk replaces a waiting attack, which FightLogicTick would otherwise start over it.
  fight_.turnsToAttack = false;
  if (IsPlayUP() && IsHaveAnim(AnimType::FollowAttackUp)) return PlayFollowAttackUp();
  if (IsHaveAnim(AnimType::FollowAttack)) return PlayAttackFollow();
  Soldier::PlayWalk();
}

void BodySoldier::Attack() {
  LUA_METHOD(Attack);
  if (lastPlay_ == AnimType::Run) return PlayWalk();  // the soldier follows his enemy
  // Soldier::PlayAttack is named outright, since the inherited PlayAttack would raise
  // turnsToAttack again and never start the clip.
  IsPlayUP() && IsHaveAnim(AnimType::AttackUp) ? PlayAttackUp() : Soldier::PlayAttack();
  lastPlay_ = AnimType::Attack;
}

FlySoldier::FlySoldier() { LUA_CONSTRUCTOR(FlySoldier); }

void FlySoldier::Disable() {
  LUA_METHOD(Disable);
  Soldier::Disable();
  lastPlay_ = AnimType::None;
}
void FlySoldier::ClearRef() {
  LUA_METHOD(ClearRef);
  Soldier::ClearRef();
  // Otherwise Plays could take the next model to be playing already, and PlayIdle or PlayWalk
  // would skip it.
  lastPlay_ = AnimType::None;
  // A model that comes next doesn't begin in the middle of a take-off or landing.
  if (lastPlayType_ == AnimType::RunStart) lastPlayType_ = AnimType::Run;
  if (lastPlayType_ == AnimType::RunEnd) lastPlayType_ = AnimType::Idle;
}

bool FlySoldier::IsFightTurn() const {
  LUA_METHOD(IsFightTurn);
  return fight_.isOn && rStage_ == GameDefine::ArmRState::IN_FIGHT;
}

// Tells whether an order is being carried out already, be it by the clip itself or by the
// transition to it. With lastPlay_ Run and lastPlayType_ RunStart, a second PlayWalk changes
// nothing. After a PlayHit lastPlayType_ is Hit, so the same order plays anew.
bool FlySoldier::Plays(AnimType type, AnimType transition) const {
  LUA_METHOD(Plays, type, transition);
  return lastPlay_ == type && (lastPlayType_ == type || lastPlayType_ == transition);
}

void FlySoldier::PlayIdle() {
  LUA_METHOD(PlayIdle);
  if (!roleController_) return Soldier::PlayIdle();
  if (Plays(AnimType::Idle, AnimType::RunEnd)) return;
  lastPlay_ = AnimType::Idle;
  // Landing makes sense only out of the run that is really on show, and only if the model has that
  // clip.
  if (GetCurrRoleAnim() != AnimType::Run || !IsHaveAnim(AnimType::RunEnd)) {
    return Soldier::PlayIdle();
  }
  PlayWalkEnd();
  WaitFor(AnimType::RunEnd);
}

void FlySoldier::PlayWalk() {
  LUA_METHOD(PlayWalk);
  if (Plays(AnimType::Run, AnimType::RunStart) || fight_.isOn) return;
  if (roleController_) lastPlay_ = AnimType::Run;
  // Also taken without a model, so WaitFor below has a controller to ask for the clip's length.
  if (!IsHaveAnim(AnimType::RunStart)) return Soldier::PlayWalk();
  PlayWalkStart();
  WaitFor(AnimType::RunStart);
}

void FlySoldier::WaitFor(AnimType clip) {
  LUA_METHOD(WaitFor, clip);
  auto over = [this, clip] {
    // Another order has come meanwhile, or the model is gone, so this chain ends.
    if (!roleController_ || lastPlayType_ != clip) return;
    if (GetCurrRoleAnim() != clip) return WaitFor(clip);  // in a crowd the clip's turn comes late
    clip == AnimType::RunEnd ? Soldier::PlayIdle() : Soldier::PlayWalk();
  };
  // If a clip of 1.2 seconds isn't the current one when the timer ends, the wait starts over, and
  // the next look comes after about 2.4 seconds.
  TimerSystem::Instance()->DelaySeconds(roleController_->GetPlayTime(clip), InThisLife(this, over));
}

void FlySoldier::SetToAttack(int64_t targetUid, int targetGroup) {
  LUA_METHOD(SetToAttack, targetUid, targetGroup);
  Soldier::SetToAttack(targetUid, targetGroup);
  // A flying soldier attacks at once; FightLogicTick turns him to the enemy while the clip plays.
  Attack();
}

void FlySoldier::Attack() {
  LUA_METHOD(Attack);
  lastPlay_ = AnimType::Attack;
  Soldier::PlayAttack();
}

}  // namespace client
