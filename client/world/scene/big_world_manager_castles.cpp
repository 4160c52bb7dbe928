#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/threads/task_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

void BigWorldManager::CheckMapLoaded(Vec2 pos) { LUA_METHOD(CheckMapLoaded, pos); }

Ref<LCastle> BigWorldManager::SpawnCastle(int64_t castleId, int tabId, Vec3 pos, bool isSelf,
                                          int castleType, const Ref<engine::Transform>& parent,
                                          float scale, float colliderScale, float visiualRadius) {
  LUA_METHOD(SpawnCastle, castleId, tabId, pos, isSelf, castleType, parent, scale, colliderScale,
             visiualRadius);
  constexpr int64_t besideTheMap = 999;  // a castle of the rules' own
  if (castleId != besideTheMap) CheckMapLoaded({pos.x, pos.y});
  return CastleManager::Instance()->SpawnCastle(castleId, tabId, pos, isSelf, castleType, parent,
                                                scale, colliderScale, visiualRadius);
}

void BigWorldManager::UpdateCastleBlock(int64_t castleId, Vec3 pos, float visiualRadius) {
  LUA_METHOD(UpdateCastleBlock, castleId, pos, visiualRadius);
  CastleManager::Instance()->UpdateCastleBlock(pos, castleId, visiualRadius);
}

void BigWorldManager::DeleteCastle(int64_t castleId) {
  LUA_METHOD(DeleteCastle, castleId);
  bool isElsewhere = CameraManager::Instance()->GetCurCameraEnum() != CamEnum::BIGWORLD;
  CastleManager::Instance()->DeleteCastle(castleId, isElsewhere);
}

bool BigWorldManager::CheckPlaceCastleInFog(Vec2 worldPos, float collisonSize) const {
  LUA_METHOD(CheckPlaceCastleInFog, worldPos, collisonSize);
  return CastleManager::Instance()->CheckCastleColliderIsInFog(worldPos, collisonSize);
}

int BigWorldManager::GetCastleCityState() const {
  LUA_METHOD(GetCastleCityState);
  return CastleManager::Instance()->GetCastleCityState();
}

Vec3 BigWorldManager::GetCastleWoldPos(int64_t castleId) const {
  LUA_METHOD(GetCastleWoldPos, castleId);
  return CastleManager::Instance()->GetCastleWorldPos(castleId);
}

Vec2 BigWorldManager::GetCastleScreenPos(int64_t castleId) const {
  LUA_METHOD(GetCastleScreenPos, castleId);
  return ConvertWorldPosToScreenPos(GetCastleWoldPos(castleId));
}

void BigWorldManager::ShowCastleCollider(bool visible) {
  LUA_METHOD(ShowCastleCollider, visible);
  TaskManager::CreateTask(CastleManager::Instance()->EnterCastlePlaceModel(visible), none);
  ArmManager::Instance()->EnterArmyCollisionModel(visible);
  MapManager::Instance()->SetBlockMeshVisible(visible);
}

bool BigWorldManager::CheckExistCastleInViewPort() const {
  LUA_METHOD(CheckExistCastleInViewPort);
  return CastleManager::Instance()->GameViewPortContainsCastle();
}
bool BigWorldManager::CheckCastleInViewPort(int64_t uid) const {
  LUA_METHOD(CheckCastleInViewPort, uid);
  return CastleManager::Instance()->IsCastleInGameViewPort(uid);
}

void BigWorldManager::RefreshAOIData() {
  LUA_METHOD(RefreshAOIData);
  TaskManager::CreateTask(CastleManager::Instance()->RefreshCastleTitle(), none);
}

void BigWorldManager::BanGameBuildingLight(bool bBan) {
  LUA_METHOD(BanGameBuildingLight, bBan);
  TaskManager::CreateTask(CastleManager::Instance()->BanCastleLight(bBan), none);
}

void BigWorldManager::SetLongResult(int64_t castleId, bool isShowlong) {
  LUA_METHOD(SetLongResult, castleId, isShowlong);
  Ref<LCastle> castle = CastleManager::Instance()->GetLCastle(castleId);
  if (castle) castle->TimeCheckShowLongTouch(isShowlong);
}

void BigWorldManager::SetServerGuideId(int id) {
  LUA_METHOD(SetServerGuideId, id);
  GuideManager::Instance()->SetServerGuideId(id);
}
void BigWorldManager::SetCurGuideId(int id) {
  LUA_METHOD(SetCurGuideId, id);
  GuideManager::Instance()->SetCurGuideId(id);
}
void BigWorldManager::SetNewGuideFinish(bool finish) {
  LUA_METHOD(SetNewGuideFinish, finish);
  GuideManager::Instance()->NewGuideFinish(finish);
}
void BigWorldManager::SetGuideBuilderArea(bool show) {
  LUA_METHOD(SetGuideBuilderArea, show);
  GuideManager::Instance()->SetShowBuilderOutArea(show);
}

}  // namespace client
