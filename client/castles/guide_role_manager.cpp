#include "client/castles/guide_role_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(GuideRoleManager);

}  // namespace client

template class client::ManagerBase<client::GuideRoleManager>;
template class client::ModuleManager<client::GuideRoleManager>;
