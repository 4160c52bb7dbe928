#include "client/core/lua_event_manager.h"
#include "client/world/territory/territory_manager.h"
#include "client/world/territory/territory_square.h"
#include "client/world/territory/territory_work.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

namespace {

// Of cells that are free, and where nothing is being built.
bool AreCornersFree(const TerritoryLand& land, Vec3 pos, float size, float cellSize) {
  for (float x : {pos.x - size / 2, pos.x + size / 2}) {
    for (float z : {pos.z - size / 2, pos.z + size / 2}) {
      Vec2i cell{engine::toInt(x / cellSize), engine::toInt(z / cellSize)};
      if (land.At(cell).unionUid >= 1 || land.IsBuilding(cell)) return false;
    }
  }
  return true;
}

}  // namespace

// Whether a place is valid

bool TerritoryManager::IsWorldPosValid(bool isStarter, Vec3 pos, float size, bool isValidArea) {
  LUA_METHOD(IsWorldPosValid, isStarter, pos, size, isValidArea);
  if (!paramsInit_) return isValidArea;
  bool isValid = IsLandValid(work_->Use()->land, isStarter, pos, size);
  if (AreaValidType == EAreaValidType::OutAndLink) UptTempBlock(CellPos(pos.x, pos.z));
  if (std::exchange(isPosValid_, isValid) != isValid) {
    LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::TerritoryPosValidChange,
                                                       {isValid});
  }
  return isValidArea && isValid;
}

bool TerritoryManager::IsLandValid(const TerritoryLand& land, bool isStarter, Vec3 pos,
                                   float size) {
  LUA_METHOD(IsLandValid, land, isStarter, pos, size);
  Vec2i cell = CellPos(pos.x, pos.z);
  const TerritoryBlock& there = land.At(cell);
  switch (AreaValidType) {
    case EAreaValidType::InUnion: return there.isActive && there.unionUid == unionUid_;
    case EAreaValidType::OutAndLeague:
      return there.unionUid < 1 || leagueUnionUid_.contains(there.unionUid);
    case EAreaValidType::OutAndLink:
      isTempActive_ = isStarter || land.IsLinked(cell, unionUid_);
      return isTempActive_ && AreCornersFree(land, pos, size, scale_);
  }
  return true;
}

bool TerritoryManager::IsPosValid() const {
  LUA_GET(IsPosValid);
  return isPosValid_;
}

bool TerritoryManager::IsTempActive() const {
  LUA_GET(IsTempActive);
  return isTempActive_;
}

// The temporary block

void TerritoryManager::CreateTempBlock(float worldX, float worldZ, bool isStarter, uint8_t size,
                                       float scale, bool joinMap, uint8_t colorIndex) {
  LUA_METHOD(CreateTempBlock, worldX, worldZ, isStarter, size, scale, joinMap, colorIndex);
  if (unionUid_ < 1 || scale_ <= 0) return;
  if (!joinMap) square_->MoveTo(CellCenter(CellPos(worldX, worldZ)));
  square_->Show(scale, ColorOf(joinMap ? VerdictColor() : colorIndex));
  if (!joinMap) return;
  IsWorldPosValid(tempBlock_.isStarter, {worldX, 0, worldZ}, 0.2f, true);
  tempBlock_.size = size;
  tempBlock_.isStarter = isStarter;
  tempBlock_.unionUid = unionUid_;
}

void TerritoryManager::DelTempBlock(bool joinMap) {
  LUA_METHOD(DelTempBlock, joinMap);
  if (!paramsInit_) return;
  square_->Hide();
  if (!joinMap) return;
  tempBlock_.centerX = tempBlock_.centerZ = 0;
  hasTempBorder_ = false;
  needCalBlocks_ = true;
}

void TerritoryManager::UptTempBlock(Vec2i cell) {
  LUA_METHOD(UptTempBlock, cell);
  auto x = static_cast<uint16_t>(cell.x), z = static_cast<uint16_t>(cell.y);
  if (x == tempBlock_.centerX && z == tempBlock_.centerZ) return;
  square_->MoveTo(CellCenter(cell));
  tempBlock_.centerX = x;
  tempBlock_.centerZ = z;
  hasTempBorder_ = needCalBlocks_ = true;
}

int TerritoryManager::VerdictColor() const {
  LUA_METHOD(VerdictColor);
  return static_cast<int>(allColors_.size()) - (isTempBlockCanBuild_ ? 2 : 1);
}

bool TerritoryManager::tempBlockCanBuild() const {
  LUA_GET(tempBlockCanBuild);
  return isTempBlockCanBuild_;
}
void TerritoryManager::tempBlockCanBuild(bool canBuild) {
  LUA_SET(tempBlockCanBuild, canBuild);
  isTempBlockCanBuild_ = canBuild;
  square_->Tint(ColorOf(VerdictColor()));
}

}  // namespace client
