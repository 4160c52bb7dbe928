/*
 * Opens squares of fog around given places for display, without touching the server's data. Both
 * ways in build their set of points with initTempList and keep it in tempFogData, which
 * CheckFogInTempUnCover and TempUnCover read. ChangePosArenaFogData also compares the old set with
 * the new one and commits the difference.
 */
#include "client/world/fog/union_fake_fog_manager.h"

#include <algorithm>

#include "client/world/fog/bigworld_fog_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;

UnionFakeFogManager::UnionFakeFogManager(UpdateFogHandler hander) : IFakeFogManager(hander) {
  LUA_CONSTRUCTOR(UnionFakeFogManager, hander);
}

void UnionFakeFogManager::FillTempFogData(int arena, std::vector<Vec2> tempData) {
  LUA_METHOD(FillTempFogData, arena, tempData);
  tempFogData = initTempList(arena, tempData);
}

void UnionFakeFogManager::ChangePosArenaFogData(int arena, std::vector<Vec2> newPos,
                                                bool permanent) {
  LUA_METHOD(ChangePosArenaFogData, arena, newPos, permanent);
  // The new set is in place before anything is committed, so whoever asks during a commit already
  // gets the new answer.
  Ref<FogPointSet> next = initTempList(arena, newPos), before = std::exchange(tempFogData, next);
  std::vector<Vec2i> toCover, toUncover;
  for (int i = 0; before && i < before->Count(); ++i) {
    Vec2i p = before->Item(i);
    bool fog = BigworldFogManager::Instance()->CheckOccFogAtFogDataPos(p);
    // A point that the server has cleared in the meantime stays open, even though the alliance has
    // let go of it.
    if (fog && !next->Contains(p)) toCover.push_back(p);
  }
  for (int i = 0; i < next->Count(); ++i) {
    Vec2i p = next->Item(i);
    // Points in both sets are open already and need no commit.
    if (!before || !before->Contains(p)) toUncover.push_back(p);
  }
  CommitFogListToRender(toCover, true, false);
  // Whoever hears of the first change may have called this again.
  std::erase_if(toUncover, [this](Vec2i p) { return !CheckFogInTempUnCover(p.x, p.y); });
  CommitFogListToRender(toUncover, false, false);
}

Ref<FogPointSet> UnionFakeFogManager::initTempList(int arena,
                                                   const std::vector<Vec2>& positions) const {
  LUA_METHOD(initTempList, arena, positions);
  Ref<BigworldFogManager> manager = BigworldFogManager::Instance();
  // The conversion of (2, 0) gives the width of two points, so the quotient is half the side in
  // points. If it gives 6, an arena of 30 makes 5, and the square is 5 + 1 + 5 = 11 points wide.
  int half = engine::divide(arena, engine::toInt(manager->ConvertFogLogicPosToWorldPos({2, 0}).x));
  int last = manager->FogPointCountPerSide() - 1;
  auto points = New<FogPointSet>();
  for (Vec2 position : positions) {
    Vec2i center = manager->ConverWorldPosToServerFogPos(position);
    for (int x = std::max(center.x - half, 0); x <= std::min(center.x + half, last); ++x) {
      for (int y = std::max(center.y - half, 0); y <= std::min(center.y + half, last); ++y) {
        // Squares of neighbouring places may overlap, so a point can come up twice; AddUnique
        // keeps it once.
        if (manager->CheckOccFogAtFogDataPos({x, y})) points->AddUnique({x, y});
      }
    }
  }
  return points;
}

bool UnionFakeFogManager::CheckFogInTempUnCover(int x, int y) const {
  LUA_METHOD(CheckFogInTempUnCover, x, y);
  return tempFogData && tempFogData->Contains({x, y});
}

std::vector<Vec2i> UnionFakeFogManager::TempUnCover() const {
  LUA_METHOD(TempUnCover);
  std::vector<Vec2i> points(tempFogData ? tempFogData->Count() : 0);
  if (tempFogData) tempFogData->CopyTo(points, 0);
  return points;
}

void UnionFakeFogManager::FogDataUpdate(int x, int y, bool isFog, bool permanent) {
  LUA_METHOD(FogDataUpdate, x, y, isFog, permanent);
}

void UnionFakeFogManager::Destory() {
  LUA_METHOD(Destory);
  // Drops the handler, so that this object no longer holds on to its receiver.
  updateHander = none;
  if (tempFogData) tempFogData->Clear();
}

}  // namespace client
