#include "client/world/scene/big_world_manager.h"

#include "client/castles/castle_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/task_manager.h"
#include "client/shooter/shoot_scene_manager.h"
#include "client/world/environment/map_area_manager.h"
#include "client/world/scene/big_world_scene_manager.h"

namespace client {

void BigWorldManager::ChangeSceneManager(ESceneType sceneType) {
  LUA_METHOD(ChangeSceneManager, sceneType);
  if (sceneType == curSceneType_) return;
  curSceneType_ = sceneType;
  curSceneMgr_ = none;
  if (sceneType == ESceneType::BigWorld) curSceneMgr_ = New<BigWorldSceneManager>();
}

void BigWorldManager::SendMsgToSceneMgr(int message, const Args& args) {
  LUA_METHOD(SendMsgToSceneMgr, message, args);
  if (curSceneMgr_) curSceneMgr_->ReceiveMsg(message, args);
}

MapMode BigWorldManager::CurWorldMode() const {
  LUA_METHOD(CurWorldMode);
  return refCast<BigWorldSceneManager>(curSceneMgr_) ? MapMode::Bigworld : MapMode::None;
}

Ref<WorldSceneManagerBase> BigWorldManager::GetCurSceneManager() {
  LUA_METHOD(GetCurSceneManager);
  return curSceneMgr_;
}

bool BigWorldManager::IsInShootModel() const {
  LUA_METHOD(IsInShootModel);
  return curSceneMgr_ && refCast<ShootSceneManager>(curSceneMgr_);
}

void BigWorldManager::UIDragLegionToTerrian(int64_t uid) { LUA_METHOD(UIDragLegionToTerrian, uid); }

void BigWorldManager::BanGameBuildingLight(bool bBan) {
  LUA_METHOD(BanGameBuildingLight, bBan);
  TaskManager::CreateTask(CastleManager::Instance()->BanCastleLight(bBan), none);
}

void BigWorldManager::SetMapAreaNameVisible(bool show) {
  LUA_METHOD(SetMapAreaNameVisible, show);
  MapAreaManager::Instance()->SetVisible(show);
}
int BigWorldManager::GetIndexByTerrId(int id) {
  LUA_METHOD(GetIndexByTerrId, id);
  return MapAreaManager::Instance()->GetIndexByTerrtoryId(id);
}

void BigWorldManager::Destroy() {
  LUA_METHOD(Destroy);
  if (curSceneMgr_) curSceneMgr_->OnExit();
  ManagerBase::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::BigWorldManager>;
