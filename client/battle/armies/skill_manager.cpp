#include "client/battle/armies/skill_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(SkillManager);

}  // namespace client

template class client::ManagerBase<client::SkillManager>;
template class client::ModuleManager<client::SkillManager>;
