#include "client/shell/net/net_manager.h"

namespace client {

ENetworkState NetManager::State() const {
  LUA_GET(State);
  return ENetworkState::None;
}

void NetManager::PrintSocketState() { LUA_METHOD(PrintSocketState); }

}  // namespace client

template class client::ManagerBase<client::NetManager>;
template class client::ModuleManager<client::NetManager>;
