#include "client/shell/device/game_memory.h"

#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/lua_manager.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/assets/assets.h"
#include "engine/device/device.h"

namespace client {

void GameMemory::Init() {
  LUA_STATIC(GameMemory, Init);
  engine::device().onLowMemory.add(&GameMemory::OnLowMemory);
  EventManager::Instance()->AddListener(EEventType::OnAppPaused, &GameMemory::OnCleanMemory);
}

void GameMemory::Fini() {
  LUA_STATIC(GameMemory, Fini);
  engine::device().onLowMemory.remove(&GameMemory::OnLowMemory);
  EventManager::Instance()->RemoveListener(EEventType::OnAppPaused, &GameMemory::OnCleanMemory);
}

void GameMemory::OnLowMemory() {
  LUA_STATIC(GameMemory, OnLowMemory);
  Logger::LogWarning("System Low memory!!!!!");
  BigworldFogManager::Instance()->CloseAllUnused();
  MapTreeManager::Instance()->CloseAllUnused();
  EffectMngr::Instance()->CloseAllUnusedEffects();
  SoldierManager::Instance()->ClearAllUnused();
  engine::unloadUnused();
  LuaManager::Instance()->Collect();
}

void GameMemory::OnCleanMemory(const Ref<IMessage>& message) {
  LUA_STATIC(GameMemory, OnCleanMemory, message);
  Logger::LogWarning("Need Clean memory!!!!!");
}

}  // namespace client
