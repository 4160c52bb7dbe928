/*
 * Passes orders for castles, their colliders and lights, and for the guide's roles on to the
 * managers that carry them out. A castle is spawned first and is then addressed by its castleId, a
 * guide role by its uid. Orders that CastleManager returns as tasks are started through
 * TaskManager, while the others are plain calls. A guide role that isn't found is passed over in
 * silence; a castle that isn't found may lead to a reported doubt.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/arrival.h"
#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/castles/guide_role_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/slips.h"
#include "client/core/threads/task_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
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
  constexpr int64_t besideTheMap = 999;  // uid of a castle of the rules' own
  // The uid 999 skips both checks but is spawned like the others. Castle 5 without a parent gets
  // both checks, and with a parent only CheckMapLoaded.
  if (castleId != besideTheMap) {
    CheckMapLoaded({pos.x, pos.y});
    if (!parent)
      MapConfigManager::Instance()->CheckPlace("Castle " + std::to_string(castleId), pos);
  }
  return CastleManager::Instance()->SpawnCastle(castleId, tabId, pos, isSelf, castleType, parent,
                                                scale, colliderScale, visiualRadius);
}

void BigWorldManager::UpdateCastleBlock(int64_t castleId, Vec3 pos, float visiualRadius) {
  LUA_METHOD(UpdateCastleBlock, castleId, pos, visiualRadius);
  CastleManager::Instance()->UpdateCastleBlock(pos, castleId, visiualRadius);
}

void BigWorldManager::DeleteCastle(int64_t castleId) {
  LUA_METHOD(DeleteCastle, castleId);
  // True for any current camera but BIGWORLD, ENDLESSLAND included, and worked out at the moment
  // of the call.
  bool isElsewhere = CameraManager::Instance()->GetCurCameraEnum() != CamEnum::BIGWORLD;
  CastleManager::Instance()->DeleteCastle(castleId, isElsewhere);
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
  // Started as a task, so the castles may switch later than the armies and the map blocks, which
  // are called directly.
  TaskManager::CreateTask(CastleManager::Instance()->EnterCastlePlaceModel(visible), none);
  ArmManager::Instance()->EnterArmyCollisionModel(visible);
  MapManager::Instance()->SetBlockMeshVisible(visible);
}

// Only RefreshCastleTitle is started here; this method reloads nothing else.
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
  if (castle) return castle->TimeCheckShowLongTouch(isShowlong);
  // Doubt is told only for an id that HasBeenThere doesn't know; a castle it knows is passed over
  // in silence.
  if (!HasBeenThere(castleId, false)) TellDoubt("There is no castle " + std::to_string(castleId));
}

void BigWorldManager::SetNewGuideFinish(bool finish) {
  LUA_METHOD(SetNewGuideFinish, finish);
  GuideManager::Instance()->NewGuideFinish(finish);
}

void BigWorldManager::SpwanGuideRole(int64_t uid, int modelid, Vec3 position, float angleY,
                                     float scale) {
  LUA_METHOD(SpwanGuideRole, uid, modelid, position, angleY, scale);
  GuideRoleManager::Instance()->SpawnGuideRole(uid, modelid, position, angleY, scale);
}
void BigWorldManager::PlayGuideRoleAnim(int64_t uid, int index) {
  LUA_METHOD(PlayGuideRoleAnim, uid, index);
  Ref<GuideRole> role = GuideRoleManager::Instance()->GetGuideRole(uid);
  // The cast doesn't check the number, so index must be a value of AnimType.
  if (role) role->PlayHeroAnim(static_cast<AnimType>(index));
}
void BigWorldManager::GuideRoleMove(int64_t uid, const std::vector<Vec3>& paths, float speed,
                                    const Delegate<void()>& cb) {
  LUA_METHOD(GuideRoleMove, uid, paths, speed, cb);
  Ref<GuideRole> role = GuideRoleManager::Instance()->GetGuideRole(uid);
  // Without the role there's no move, and cb isn't handed on, so a caller mustn't wait for it.
  if (role) role->MoveToTarget(paths, speed, cb);
}

}  // namespace client
