#include "client/battle/armies/actor_select_effect_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(ActorSelectEffectManager);

}  // namespace client

template class client::ManagerBase<client::ActorSelectEffectManager>;
template class client::ModuleManager<client::ActorSelectEffectManager>;
