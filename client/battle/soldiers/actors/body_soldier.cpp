#include "client/battle/soldiers/actors/body_soldier.h"

namespace client {

BodySoldier::BodySoldier() { LUA_CONSTRUCTOR(BodySoldier); }

bool BodySoldier::IsFightTurn() const {
  LUA_METHOD(IsFightTurn);
  using State = GameDefine::ArmRState;
  return rStage_ == State::IN_FIGHT || (rStage_ == State::FightMove && isPlayFollow_);
}

void BodySoldier::PlayIdle() {
  LUA_METHOD(PlayIdle);
  lastPlay_ = AnimType::Idle;
  Soldier::PlayIdle();
}

void BodySoldier::PlayWalk() {
  LUA_METHOD(PlayWalk);
  lastPlay_ = AnimType::Run;
  if (!isInFrighting_ || !isPlayFollow_) return Soldier::PlayWalk();
  turnToAttack_ = false;
  if (IsPlayUP() && IsHaveAnim(AnimType::FollowAttackUp)) return PlayFollowAttackUp();
  if (IsHaveAnim(AnimType::FollowAttack)) return PlayAttackFollow();
  Soldier::PlayWalk();
}

// It waits until it faces the enemy.
void BodySoldier::PlayAttack() {
  LUA_METHOD(PlayAttack);
  lastPlay_ = AnimType::Attack;
  turnToAttack_ = true;
}

void BodySoldier::UpdateMoveDir(engine::Vec3 dir) {
  LUA_METHOD(UpdateMoveDir, dir);
  if (!IsFightTurn()) RoleActor::UpdateDir(dir);
}

void BodySoldier::FightLogicTick() {
  LUA_METHOD(FightLogicTick);
  FindEnmySolider();
  if (!IsFightTurn() || !SetFrightDir() || !turnToAttack_) return;
  turnToAttack_ = false;
  if (lastPlay_ == AnimType::Run) return PlayWalk();
  IsPlayUP() && IsHaveAnim(AnimType::AttackUp) ? PlayAttackUp() : Soldier::PlayAttack();
  lastPlay_ = AnimType::Attack;
}

}  // namespace client
