#include "client/battle/armies/arm_effect_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void ArmEffectManager::ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path,
                                     float scale, const Args& parms) {
  LUA_METHOD(ShowArmEffect, uid, effectType, path, scale, parms);
}
void ArmEffectManager::Reveive(int64_t uid, const std::string& path, bool isIm) {
  LUA_METHOD(Reveive, uid, path, isIm);
}
void ArmEffectManager::ReveiveAll(int64_t uid) { LUA_METHOD(ReveiveAll, uid); }
void ArmEffectManager::ShowArmFightEffect(int type, int64_t armId, ArmEffectType effectType,
                                          float scale) {
  LUA_METHOD(ShowArmFightEffect, type, armId, effectType, scale);
}
void ArmEffectManager::HideArmFightEffect(int type, int64_t armId) {
  LUA_METHOD(HideArmFightEffect, type, armId);
}

}  // namespace client

template class client::ManagerBase<client::ArmEffectManager>;
template class client::ModuleManager<client::ArmEffectManager>;
