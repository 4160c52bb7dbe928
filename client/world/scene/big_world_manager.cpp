#include "client/world/scene/big_world_manager.h"

#include "client/core/manager_bodies.h"
#include "client/shooter/shoot_scene_manager.h"

namespace client {

Ref<WorldSceneManagerBase> BigWorldManager::GetCurSceneManager() {
  LUA_METHOD(GetCurSceneManager);
  return curSceneMgr_;
}

bool BigWorldManager::IsInShootModel() const {
  LUA_METHOD(IsInShootModel);
  return curSceneMgr_ && refCast<ShootSceneManager>(curSceneMgr_);
}

void BigWorldManager::UIDragLegionToTerrian(int64_t uid) { LUA_METHOD(UIDragLegionToTerrian, uid); }

void BigWorldManager::Destroy() {
  LUA_METHOD(Destroy);
  if (curSceneMgr_) curSceneMgr_->OnExit();
  ManagerBase::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::BigWorldManager>;
