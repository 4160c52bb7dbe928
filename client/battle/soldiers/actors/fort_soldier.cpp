#include "client/battle/soldiers/actors/fort_soldier.h"

namespace client {

FortSoldier::FortSoldier() { LUA_CONSTRUCTOR(FortSoldier); }

void FortSoldier::UpdateDir(engine::Vec3 dir) { LUA_METHOD(UpdateDir, dir); }

// Looks for an enemy and attacks it. Between two enemies the camp rests.
void FortSoldier::FightLogicTick() {
  LUA_METHOD(FightLogicTick);
  FindEnmySolider();
  SetFrightDir();
  if (fight_.hasEnemyPlace && std::exchange(fight_.turnsToAttack, false)) PlayAttack();
}

EffectSoldier::EffectSoldier() { LUA_CONSTRUCTOR(EffectSoldier); }

}  // namespace client
