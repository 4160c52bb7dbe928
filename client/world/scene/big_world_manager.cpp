#include "client/world/scene/big_world_manager.h"

namespace client {

Ref<WorldSceneManagerBase> BigWorldManager::GetCurSceneManager() {
  LUA_METHOD(GetCurSceneManager);
  return _curSceneMgr;
}

void BigWorldManager::Destroy() {
  LUA_METHOD(Destroy);
  if (_curSceneMgr) _curSceneMgr->OnExit();
  ManagerBase::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::BigWorldManager>;
