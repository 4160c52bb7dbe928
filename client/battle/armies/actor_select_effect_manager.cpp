#include "client/battle/armies/actor_select_effect_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void ActorSelectEffectManager::HideByUID(int64_t uid) { LUA_METHOD(HideByUID, uid); }
void ActorSelectEffectManager::CloseArmSlelectEffect(int64_t armId) {
  LUA_METHOD(CloseArmSlelectEffect, armId);
}

}  // namespace client

template class client::ManagerBase<client::ActorSelectEffectManager>;
template class client::ModuleManager<client::ActorSelectEffectManager>;
