#include "client/battle/soldiers/actors/turning_soldier.h"

namespace client {

// It waits until it faces the enemy. A model that comes meanwhile stands still.
void TurningSoldier::PlayAttack() {
  LUA_METHOD(PlayAttack);
  if (!roleController_) lastPlayType_ = AnimType::Idle;
  lastPlay_ = AnimType::Attack;
  fight_.turnsToAttack = true;
}

void TurningSoldier::UpdateMoveDir(engine::Vec3 dir) {
  LUA_METHOD(UpdateMoveDir, dir);
  if (!IsFightTurn()) RoleActor::UpdateDir(dir);
}

void TurningSoldier::FightLogicTick() {
  LUA_METHOD(FightLogicTick);
  FindEnmySolider();
  if (!IsFightTurn() || !SetFrightDir() || !fight_.turnsToAttack) return;
  fight_.turnsToAttack = false;
  Attack();
}

}  // namespace client
