#include "client/battle/armies/fight_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/rcastle.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"

namespace client {

bool FightManager::GetEnemyIsArm(int64_t uid, int64_t enemyUid) const {
  LUA_METHOD(GetEnemyIsArm, uid, enemyUid);
  return false;
}

engine::Vec3 FightManager::GetUidPos(int64_t uid, bool isArm) const {
  LUA_METHOD(GetUidPos, uid, isArm);
  if (isArm) return ArmManager::Instance()->GetArmPos(uid);
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(uid);
  return castle ? castle->transAgent->position() : engine::Vec3();
}

engine::Vec3 FightManager::GetFrightDir(int64_t uid) const {
  LUA_METHOD(GetFrightDir, uid);
  return engine::Vec3::forward;
}

float FightManager::GetCityAttackDis(int64_t uid) {
  LUA_METHOD(GetCityAttackDis, uid);
  auto known = cityFightSize_.find(uid);
  if (known != cityFightSize_.end()) return known->second;
  auto ask = LuaManager::Instance()->GetLuaGlobalTable<Delegate<float(int64_t)>>("GetAttackSize");
  float size = ask(uid);  // a rule that fails is asked again
  return cityFightSize_[uid] = size;
}

}  // namespace client

template class client::ManagerBase<client::FightManager>;
template class client::ModuleManager<client::FightManager>;
