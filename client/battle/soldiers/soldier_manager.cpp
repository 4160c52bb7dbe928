#include "client/battle/soldiers/soldier_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void SoldierManager::ClearAllUnused() { LUA_METHOD(ClearAllUnused); }

int SoldierManager::GetCurrEffectLOD(int roleID) const {
  LUA_METHOD(GetCurrEffectLOD, roleID);
  return 0;  // nobody has a model
}

bool SoldierManager::IsDreathAnimType(AnimType animType) const {
  LUA_METHOD(IsDreathAnimType, animType);
  return animType == AnimType::Death || animType == AnimType::DownDeath ||
         animType == AnimType::BendDeath;
}
bool SoldierManager::IsIdleAnimType(AnimType animType) const {
  LUA_METHOD(IsIdleAnimType, animType);
  return animType == AnimType::Idle || animType == AnimType::IdleA || animType == AnimType::IdleB;
}

bool SoldierManager::IsAttackAnimType(AnimType animType) const {
  LUA_METHOD(IsAttackAnimType, animType);
  return animType == AnimType::Attack || animType == AnimType::AttackUp ||
         animType == AnimType::FollowAttackUp;
}

}  // namespace client

template class client::ManagerBase<client::SoldierManager>;
template class client::ModuleManager<client::SoldierManager>;
