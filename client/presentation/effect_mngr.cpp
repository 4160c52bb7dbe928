#include "client/presentation/effect_mngr.h"

#include "client/core/manager_bodies.h"

namespace client {

void EffectMngr::CloseAllUnusedEffects() { LUA_METHOD(CloseAllUnusedEffects); }

}  // namespace client

template class client::ManagerBase<client::EffectMngr>;
template class client::ModuleManager<client::EffectMngr>;
