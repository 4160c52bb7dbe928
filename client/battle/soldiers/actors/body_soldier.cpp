/*
 * Picks the clips of a soldier on foot and notes the last choice in lastPlay_, which shapes the
 * next attack: after Run it goes back through PlayWalk, otherwise it is made standing.
 */
#include "client/battle/soldiers/actors/body_soldier.h"

namespace client {

BodySoldier::BodySoldier() { LUA_CONSTRUCTOR(BodySoldier); }

bool BodySoldier::IsFightTurn() const {
  LUA_METHOD(IsFightTurn);
  using State = GameDefine::ArmRState;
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
  fight_.turnsToAttack = false;
  // A clip that the model lacks is passed over: first the Up clip is tried, then FollowAttack, and
  // an ordinary walk is what remains.
  if (IsPlayUP() && IsHaveAnim(AnimType::FollowAttackUp)) return PlayFollowAttackUp();
  if (IsHaveAnim(AnimType::FollowAttack)) return PlayAttackFollow();
  Soldier::PlayWalk();
}

void BodySoldier::Attack() {
  LUA_METHOD(Attack);
  if (lastPlay_ == AnimType::Run) return PlayWalk();  // it follows its enemy
  IsPlayUP() && IsHaveAnim(AnimType::AttackUp) ? PlayAttackUp() : Soldier::PlayAttack();
  lastPlay_ = AnimType::Attack;
}

}  // namespace client
