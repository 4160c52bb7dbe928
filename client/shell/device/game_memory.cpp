#include "client/shell/device/game_memory.h"

#include "client/core/lua_manager.h"
#include "engine/assets.h"
#include "engine/device.h"

namespace client {

void GameMemory::Init() {
  LUA_STATIC(GameMemory, Init);
  engine::device().onLowMemory.add(&GameMemory::OnLowMemory);
}

void GameMemory::Fini() {
  LUA_STATIC(GameMemory, Fini);
  engine::device().onLowMemory.remove(&GameMemory::OnLowMemory);
}

void GameMemory::OnLowMemory() {
  LUA_STATIC(GameMemory, OnLowMemory);
  engine::unloadUnused();
  LuaManager::Instance()->Collect();
}

}  // namespace client
