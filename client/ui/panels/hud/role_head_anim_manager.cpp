#include "client/ui/panels/hud/role_head_anim_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(RoleHeadAnimManager);

}  // namespace client

template class client::ManagerBase<client::RoleHeadAnimManager>;
template class client::ModuleManager<client::RoleHeadAnimManager>;
