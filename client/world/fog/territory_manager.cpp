#include "client/world/fog/territory_manager.h"

#include "client/core/singletons.h"

namespace client {

Ref<TerritoryManager> TerritoryManager::Instance() {
  LUA_STATIC_GET(TerritoryManager, Instance);
  return Singletons::Only<TerritoryManager>();
}

void TerritoryManager::Update() { LUA_METHOD(Update); }

}  // namespace client
