#include "client/battle/armies/fight_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"

namespace client {

bool FightManager::GetEnemyIsArm(int64_t uid, int64_t enemyUid) const {
  LUA_METHOD(GetEnemyIsArm, uid, enemyUid);
  return false;
}

engine::Vec3 FightManager::GetUidPos(int64_t uid, bool isArm) const {
  LUA_METHOD(GetUidPos, uid, isArm);
  return isArm ? ArmManager::Instance()->GetArmPos(uid)
               : CastleManager::Instance()->GetCastleWorldPos(uid);
}

engine::Vec3 FightManager::GetFrightDir(int64_t uid) const {
  LUA_METHOD(GetFrightDir, uid);
  return engine::Vec3::forward;
}

bool FightManager::GetFrightSceneDir(int64_t uid, Out<engine::Vec2> dir) const {
  LUA_METHOD(GetFrightSceneDir, uid, dir);
  dir = {0, 1};
  return false;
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
