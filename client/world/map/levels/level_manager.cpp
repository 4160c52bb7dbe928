/*
 * Holds at most one level as a pair: a logic map that carries the position, and a render map built
 * on it. Asking for the level already held keeps the pair, and its old offset, and only adds the
 * callback.
 */
#include "client/world/map/levels/level_manager.h"

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"

namespace client {

LevelManager::LevelManager() {
  LUA_CONSTRUCTOR(LevelManager);
  MapWorldSize = LuaManager::Instance()->CallLuaVector2Func("GlobalConfig.LevelMapWorldSize");
}

void LevelManager::LoadLevel(int id, engine::Vec3 offset, const Delegate<void(int id)>& callBack) {
  LUA_METHOD(LoadLevel, id, offset, callBack);
  if (logic_ && logic_->ID() != id) UnloadCurLevel();
  if (!logic_) {
    logic_ = New<LMap>();
    logic_->ID(id);
    logic_->Start();
    // The offset names a corner, the logic map its middle: a size of 100 by 60 at offset (10, 0,
    // 20) gives (60, 0, 50).
    logic_->SetCurPosition(offset + engine::Vec3{MapWorldSize.x / 2, 0, MapWorldSize.y / 2}, false);
    render_ = New<RLevelMap>(id, logic_);
  }
  render_->RegisterLoadedHandler(callBack);
}

void LevelManager::UnloadCurLevel() {
  LUA_METHOD(UnloadCurLevel);
  // Both members are emptied first, so code that runs during Destroy finds no level here.
  Ref<LMap> logic = std::exchange(logic_, none);
  Ref<RLevelMap> render = std::exchange(render_, none);
  if (render) render->Destroy();
  if (logic) logic->Destroy();
}

void LevelManager::Destroy() {
  LUA_METHOD(Destroy);
  UnloadCurLevel();
}

}  // namespace client

template class client::ManagerBase<client::LevelManager>;
template class client::ModuleManager<client::LevelManager>;
