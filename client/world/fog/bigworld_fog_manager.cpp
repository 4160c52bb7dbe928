#include "client/world/fog/bigworld_fog_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void BigworldFogManager::Init() { LUA_METHOD(Init); }

void BigworldFogManager::UpdateSoftMask() {
  LUA_METHOD(UpdateSoftMask);
  beginCameraRendering_ = true;
}

bool BigworldFogManager::CheckOccFogAtWorldPos(engine::Vec2 pos) const {
  LUA_METHOD(CheckOccFogAtWorldPos, pos);
  return false;
}

void BigworldFogManager::CloseAllUnused() { LUA_METHOD(CloseAllUnused); }

}  // namespace client

template class client::ManagerBase<client::BigworldFogManager>;
template class client::ModuleManager<client::BigworldFogManager>;
