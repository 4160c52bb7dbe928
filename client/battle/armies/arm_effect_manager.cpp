#include "client/battle/armies/arm_effect_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(ArmEffectManager);

}  // namespace client

template class client::ManagerBase<client::ArmEffectManager>;
template class client::ModuleManager<client::ArmEffectManager>;
