/*
 * Holds an Update without any work yet, and the singleton's instantiation.
 */
#include "client/world/fog/territory_manager.h"

namespace client {

void TerritoryManager::Update() { LUA_METHOD(Update); }

}  // namespace client

template class client::Singleton<client::TerritoryManager>;
