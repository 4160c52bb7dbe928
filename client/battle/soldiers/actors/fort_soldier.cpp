#include "client/battle/soldiers/actors/fort_soldier.h"

namespace client {

FortSoldier::FortSoldier() { LUA_CONSTRUCTOR(FortSoldier); }

void FortSoldier::UpdateDir(engine::Vec3 dir) { LUA_METHOD(UpdateDir, dir); }

void FortSoldier::FightLogicTick() {
  LUA_METHOD(FightLogicTick);
  FindEnmySolider();
  SetFrightDir();
}

EffectSoldier::EffectSoldier() { LUA_CONSTRUCTOR(EffectSoldier); }

}  // namespace client
