/*
 * Judges whether something may stand at a place on the map, and shows the block that is being
 * placed there. IsWorldPosValid gets the verdict from IsLandValid, keeps it in isPosValid_ and
 * tells the rules when it changes; where the land must link up, it also moves the block along. The
 * block's cell is kept in tempBlock_, and needCalBlocks_ is raised when the block comes, moves or
 * goes. Land is looked up through work_, while square_ does the showing.
 */
#include "client/core/held_news.h"
#include "client/core/lua_event_manager.h"
#include "client/world/territory/territory_manager.h"
#include "client/world/territory/territory_square.h"
#include "client/world/territory/territory_work.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

// Whether a castle may stand at a place

bool TerritoryManager::IsWorldPosValid(bool isStarter, Vec3 pos, float size, bool isValidArea) {
  LUA_METHOD(IsWorldPosValid, isStarter, pos, size, isValidArea);
  if (!paramsInit_) return isValidArea;
  bool isValid = IsLandValid(isStarter, pos, size);
  if (AreaValidType == EAreaValidType::OutAndLink) UptTempBlock(pos.x, pos.z);
  // Kept apart from the condition below, where || would skip storing the first verdict.
  const bool isChanged = std::exchange(isPosValid_, isValid) != isValid;
  if (!std::exchange(isVerdictTold_, true) || isChanged) {
    TellRules(LuaEventKey::TerritoryPosValidChange, {isValid});
    HeldNews::TellNow();
  }
  return isValidArea && isPosValid_;  // rules that were told may have asked for another place
}

// Each question takes the land for itself, so that rules which stand in for one may ask others.
bool TerritoryManager::IsLandValid(bool isStarter, Vec3 pos, float size) {
  LUA_METHOD(IsLandValid, isStarter, pos, size);
  Vec2i cell = CellPos(pos.x, pos.z);
  TerritoryBlock there = work_->Use()->land.At(cell);
  switch (AreaValidType) {
    case EAreaValidType::InUnion: return there.isActive && there.unionUid == unionUid_;
    case EAreaValidType::OutAndLeague:
      return there.unionUid < 1 || leagueUnionUid_.contains(there.unionUid);
    case EAreaValidType::OutAndLink:
      // Stays set for IsTempActive even when the corners turn out not to be free.
      isTempActive_ = isStarter || work_->Use()->land.IsLinked(cell, unionUid_);
      return isTempActive_ && AreCornersFree(pos, size);
  }
  return true;
}

// Whether all corners lie on cells that are free, and where nothing is being built.
bool TerritoryManager::AreCornersFree(Vec3 pos, float size) const {
  LUA_METHOD(AreCornersFree, pos, size);
  // Four corners stand for the whole square, which covers every cell beneath it only while size is
  // no larger than a cell. At 5 with a size of 0.2 they lie at 4.9 and 5.1.
  for (float x : {pos.x - size / 2, pos.x + size / 2}) {
    for (float z : {pos.z - size / 2, pos.z + size / 2}) {
      Vec2i cell{engine::toInt(x / scale_), engine::toInt(z / scale_)};
      bool isTaken = work_->Use()->land.At(cell).unionUid >= 1;
      if (isTaken || IsPosInBuildList(cell.x, cell.y)) return false;
    }
  }
  return true;
}

bool TerritoryManager::IsPosInBuildList(int x, int z) const {
  LUA_METHOD(IsPosInBuildList, x, z);
  return work_->Use()->land.IsBuilding({x, z});
}

bool TerritoryManager::IsPosValid() const { LUA_GET(IsPosValid, isPosValid_); }
bool TerritoryManager::IsTempActive() const { LUA_GET(IsTempActive, isTempActive_); }

// The block that is being placed

void TerritoryManager::CreateTempBlock(float worldX, float worldZ, bool isStarter, uint8_t size,
                                       float scale, bool joinMap, uint8_t colorIndex) {
  LUA_METHOD(CreateTempBlock, worldX, worldZ, isStarter, size, scale, joinMap, colorIndex);
  if (unionUid_ < 1 || scale_ <= 0) return;
  SetTempRenderColor(joinMap ? VerdictColor() : colorIndex);
  square_->Show(scale);
  Vec2 center = CellCenter(CellPos(worldX, worldZ));
  SetRenderBlockPos(center.x, center.y);
  // Without joinMap the square is only shown: tempBlock_ and the verdict stay as they are.
  if (!joinMap) return;
  // Cell 0, 0 stands for no place yet, so UptTempBlock takes any other cell as new and sets
  // position and border.
  tempBlock_.centerX = tempBlock_.centerZ = 0;
  tempBlock_.size = size;
  tempBlock_.isStarter = isStarter;
  tempBlock_.unionUid = unionUid_;
  needCalBlocks_ = true;  // another block may stand where the last one did
  IsWorldPosValid(isStarter, {worldX, 0, worldZ}, 0.2f, true);
}

void TerritoryManager::DelTempBlock(bool joinMap) {
  LUA_METHOD(DelTempBlock, joinMap);
  if (!paramsInit_) return;
  square_->Hide();
  if (!joinMap) return;
  hasTempBorder_ = false;  // until the block that is still carried comes to another cell
  needCalBlocks_ = true;
}

void TerritoryManager::UptTempBlock(float x, float z) {
  LUA_METHOD(UptTempBlock, x, z);
  Vec2i cell = CellPos(x, z);
  auto column = static_cast<uint16_t>(cell.x), row = static_cast<uint16_t>(cell.y);
  // While the block stays on its cell, nothing has to be worked out again.
  if (column == tempBlock_.centerX && row == tempBlock_.centerZ) return;
  Vec2 center = CellCenter(cell);
  SetRenderBlockPos(center.x, center.y);
  tempBlock_.centerX = column;
  tempBlock_.centerZ = row;
  hasTempBorder_ = needCalBlocks_ = true;
}

void TerritoryManager::SetRenderBlockPos(float x, float z) {
  LUA_METHOD(SetRenderBlockPos, x, z);
  square_->MoveTo({x, z});
}

void TerritoryManager::SetTempRenderColor(int colorIndex) {
  LUA_METHOD(SetTempRenderColor, colorIndex);
  square_->Tint(ColorOf(colorIndex));
}

void TerritoryManager::ClearObjData() {
  LUA_METHOD(ClearObjData);
  square_->Destroy();
}

// The last two colours are for the verdict, and the one before them is ColorOf's fallback: of 10
// colours, 8 means that it can be built, 9 that it can't, and 7 is for unknown indexes.
int TerritoryManager::VerdictColor() const {
  LUA_METHOD(VerdictColor);
  return static_cast<int>(allColors_.size()) - (isTempBlockCanBuild_ ? 2 : 1);
}

bool TerritoryManager::tempBlockCanBuild() const {
  LUA_GET(tempBlockCanBuild);
  return isTempBlockCanBuild_;
}
// The square changes its colour at once, without another look at the land.
void TerritoryManager::tempBlockCanBuild(bool canBuild) {
  LUA_SET(tempBlockCanBuild, canBuild);
  isTempBlockCanBuild_ = canBuild;
  SetTempRenderColor(VerdictColor());
}

}  // namespace client
