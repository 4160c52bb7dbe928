/*
 * Keeps the server's fog data up to date while nothing is drawn. Scout tasks are passed on to the
 * simulation, which is given SetFogs as its handler, so what it reports ends in WorldFogData.
 * UnCoverNotReachableFog takes the same way through SetFogs, without a simulation. Both parts may
 * be none, and each call that needs one checks for it first.
 */
#include "client/world/fog/offline_fog_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;

OfflineFogManager::OfflineFogManager(Ref<WorldFogData> fogdata, Ref<FogSimulateManager> simluateMgr)
    : worldFogData_(fogdata), localFogSimualteService_(simluateMgr) {
  LUA_CONSTRUCTOR(OfflineFogManager, fogdata, simluateMgr);
  // Ties the simulation to this object: its updates arrive in SetFogs.
  if (simluateMgr) simluateMgr->SetUpdateHander({this, &OfflineFogManager::SetFogs});
}

void OfflineFogManager::Destroy() {
  LUA_METHOD(Destroy);
  if (localFogSimualteService_) localFogSimualteService_->Destory();
}

void OfflineFogManager::CreateScoutTask(int64_t uid, std::vector<Vec2> legionPath, float speed,
                                        float radius, float totalTime, float passTime, bool bTemp) {
  LUA_METHOD(CreateScoutTask, uid, legionPath, speed, radius, totalTime, passTime, bTemp);
  if (!localFogSimualteService_) return;
  localFogSimualteService_->CreateScoutTask(uid, legionPath, speed, radius, totalTime, passTime,
                                            bTemp);
}

void OfflineFogManager::DelScoutTask(int64_t uid) {
  LUA_METHOD(DelScoutTask, uid);
  if (localFogSimualteService_) localFogSimualteService_->DelTask(uid);
}

void OfflineFogManager::CancelExploreFog(int64_t id) { LUA_METHOD(CancelExploreFog, id); }

void OfflineFogManager::ExploreFog(int64_t id, Vec2 fogAreaCenter, Vec2 fogSize) {
  LUA_METHOD(ExploreFog, id, fogAreaCenter, fogSize);
}

bool OfflineFogManager::UnCoverNotReachableFog(Vec2i fogVec, int fogscoutArena, int ServerCount) {
  LUA_METHOD(UnCoverNotReachableFog, fogVec, fogscoutArena, ServerCount);
  if (fogscoutArena <= 0 || !worldFogData_) return false;
  // Integer division finds the block's corner. With a size of 8, the point (13, 21) gives (1, 2)
  // and so the origin (8, 16).
  Vec2i origin = Vec2i{fogVec.x / fogscoutArena, fogVec.y / fogscoutArena} * fogscoutArena;
  // FogIn lists just the points still under fog, so clear ones aren't touched again.
  SetFogs(worldFogData_->FogIn({origin.x, origin.y, fogscoutArena, fogscoutArena}), false, true);
  return false;
}

Vec2i OfflineFogManager::FindNearFogPos(Vec2i serverFogPos,
                                        std::vector<engine::RectInt> otherExploreRect) {
  LUA_METHOD(FindNearFogPos, serverFogPos, otherExploreRect);
  if (!worldFogData_) return {};
  return worldFogData_->FindNearFogPos(true, serverFogPos, otherExploreRect, none);
}

void OfflineFogManager::SetFogs(std::vector<Vec2i> fogPoses, bool isFog, bool permanents) {
  LUA_METHOD(SetFogs, fogPoses, isFog, permanents);
  // Temporary changes serve the picture alone, and here there is none, so they are dropped.
  if (!permanents || !worldFogData_) return;
  for (Vec2i p : fogPoses) worldFogData_->SetPoint(p.x, p.y, isFog);
}

}  // namespace client
