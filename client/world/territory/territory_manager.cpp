#include "client/world/fog/territory_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void TerritoryManager::Update() { LUA_METHOD(Update); }

}  // namespace client

template class client::Singleton<client::TerritoryManager>;
