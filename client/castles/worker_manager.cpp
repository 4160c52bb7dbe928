#include "client/castles/worker_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(WorkerManager);

}  // namespace client

template class client::ManagerBase<client::WorkerManager>;
template class client::ModuleManager<client::WorkerManager>;
