#include "client/battle/armies/arm_effect_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void ArmEffectManager::ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path,
                                     float scale, const Args& parms) {
  LUA_METHOD(ShowArmEffect, uid, effectType, path, scale, parms);
}

}  // namespace client

template class client::ManagerBase<client::ArmEffectManager>;
template class client::ModuleManager<client::ArmEffectManager>;
