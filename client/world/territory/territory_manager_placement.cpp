#include <cmath>

#include "client/assets/res_manager.h"
#include "client/core/game_define.h"
#include "client/core/lua_event_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::RectInt;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

// Whether a place is valid

bool TerritoryManager::IsWorldPosValid(bool isStarter, Vec3 pos, float size, bool isValidArea) {
  LUA_METHOD(IsWorldPosValid, isStarter, pos, size, isValidArea);
  if (!paramsInit_) return isValidArea;
  bool isValid;
  {
    std::lock_guard held(locker_);
    isValid = IsLandValid(held, isStarter, pos, size);
  }
  if (AreaValidType == EAreaValidType::OutAndLink) UptTempBlock(CellPos(pos.x, pos.z));
  if (std::exchange(isPosValid_, isValid) != isValid) {
    LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::TerritoryPosValidChange,
                                                       {isValid});
  }
  return isValidArea && isValid;
}

bool TerritoryManager::IsLandValid(const Held& held, bool isStarter, Vec3 pos, float size) {
  LUA_METHOD(IsLandValid, held, isStarter, pos, size);
  Vec2i cell = CellPos(pos.x, pos.z);
  const TerritoryBlock& land = BlockAt(cell.x, cell.y);
  switch (AreaValidType) {
    case EAreaValidType::InUnion: return land.isActive && land.unionUid == unionUid_;
    case EAreaValidType::OutAndLeague:
      return land.unionUid < 1 || leagueUnionUid_.contains(land.unionUid);
    case EAreaValidType::OutAndLink:
      isTempActive_ = isStarter || IsLinked(held, cell);
      return isTempActive_ && AreCornersFree(held, pos, size);
  }
  return true;
}

bool TerritoryManager::AreCornersFree(const Held& held, Vec3 pos, float size) const {
  LUA_METHOD(AreCornersFree, held, pos, size);
  for (float x : {pos.x - size / 2, pos.x + size / 2}) {
    for (float z : {pos.z - size / 2, pos.z + size / 2}) {
      Vec2i cell{engine::toInt(x / scale_), engine::toInt(z / scale_)};
      if (BlockAt(cell.x, cell.y).unionUid >= 1 || IsPosInBuildList(held, cell.x, cell.y))
        return false;
    }
  }
  return true;
}

// Whether free land at the cell, or right beside it, touches active land of the player's alliance.
bool TerritoryManager::IsLinked(const Held& held, Vec2i cell) const {
  LUA_METHOD(IsLinked, held, cell);
  bool isLinked = false;
  GetBlockRangeKeys({cell.x - 1, cell.y - 1, 3, 3}, [&](int x, int z) {
    if (BlockAt(x, z).unionUid >= 1) return;
    GetSideBlockPos(x, z, [&](int sideX, int sideZ) {
      const TerritoryBlock& side = BlockAt(sideX, sideZ);
      if (side.unionUid >= 1 && side.isActive && side.unionUid == unionUid_) isLinked = true;
    });
  });
  return isLinked;
}

bool TerritoryManager::IsPosInBuildList(const Held& held, int x, int z) const {
  LUA_METHOD(IsPosInBuildList, held, x, z);
  return std::ranges::any_of(allBuildBlocks_, [=](const auto& entry) {
    return Covers(entry.second, {x, z});
  });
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
  tempLook_ = {scale, joinMap, colorIndex};
  if (!joinMap) SetRenderBlockPos(CellCenter(CellPos(worldX, worldZ)));
  if (trsTempBlock_) {
    ShowTempBlock();
  } else {
    LoadTempBlock();
  }
  if (!joinMap) return;
  IsWorldPosValid(tempBlock_.isStarter, {worldX, 0, worldZ}, 0.2f, true);
  tempBlock_.size = size;
  tempBlock_.isStarter = isStarter;
  tempBlock_.unionUid = unionUid_;
}

void TerritoryManager::LoadTempBlock() {
  LUA_METHOD(LoadTempBlock);
  if (isTempBlockLoading_) return;
  ClearObjData();  // of a load that failed, or an object that went with its scene
  isTempBlockLoading_ = true;
  tempBlockAsset_ = ResManager::Instance()->AsyncLoad(GameDefine::UnionTerritoryTempBlock,
                                                      {this, &TerritoryManager::OnTempBlockLoaded});
}

void TerritoryManager::OnTempBlockLoaded(Ref<engine::Entity> loaded) {
  LUA_METHOD(OnTempBlockLoaded, loaded);
  isTempBlockLoading_ = false;
  Ref<engine::SceneObject> made = engine::copy(refCast<engine::Template>(loaded));
  if (!made) return;
  made->setName("UnionTempTerritory");
  trsTempBlock_ = made->transform();
  ShowTempBlock();
}

// Or hides it, when it was deleted meanwhile.
void TerritoryManager::ShowTempBlock() {
  LUA_METHOD(ShowTempBlock);
  Ref<engine::Transform> block = trsTempBlock_;
  if (!block) return;
  block->object()->setActive(tempLook_.has_value());
  if (!tempLook_) return;
  block->setLocalScale({tempLook_->scale, 1, tempLook_->scale});
  block->setPosition(tempBlockPos_);
  SetTempRenderColor(tempLook_->joinMap ? VerdictColor() : tempLook_->colorIndex);
}

void TerritoryManager::DelTempBlock(bool joinMap) {
  LUA_METHOD(DelTempBlock, joinMap);
  if (!paramsInit_) return;
  if (joinMap) {
    tempBlock_.centerX = tempBlock_.centerZ = 0;
    tempProcessList_.push_back(BlockWaitState::Del);
    needCalBlocks_ = true;
  }
  tempLook_.reset();
  ShowTempBlock();
}

void TerritoryManager::UptTempBlock(Vec2i cell) {
  LUA_METHOD(UptTempBlock, cell);
  auto x = static_cast<uint16_t>(cell.x), z = static_cast<uint16_t>(cell.y);
  if (x == tempBlock_.centerX && z == tempBlock_.centerZ) return;
  SetRenderBlockPos(CellCenter(cell));
  tempBlock_.centerX = x;
  tempBlock_.centerZ = z;
  tempProcessList_.push_back(BlockWaitState::Create);
  needCalBlocks_ = true;
}

void TerritoryManager::SetRenderBlockPos(Vec2 place) {
  LUA_METHOD(SetRenderBlockPos, place);
  tempBlockPos_ = {place.x, 0.21f, place.y};
  if (Ref<engine::Transform> block = trsTempBlock_) block->setPosition(tempBlockPos_);
}

int TerritoryManager::VerdictColor() const {
  LUA_METHOD(VerdictColor);
  return static_cast<int>(allColors_.size()) - (isTempBlockCanBuild_ ? 2 : 1);
}

void TerritoryManager::SetTempRenderColor(int colorIndex) {
  LUA_METHOD(SetTempRenderColor, colorIndex);
  Ref<engine::Transform> block = trsTempBlock_;
  if (!block || allColors_.empty()) return;
  engine::ShaderValues tint;
  tint.set("_Color", ColorOf(colorIndex));
  for (const auto& renderer : block->object()->allInChildren<engine::MeshRenderer>(true)) {
    renderer->setBlock(tint);
  }
}

bool TerritoryManager::tempBlockCanBuild() const {
  LUA_GET(tempBlockCanBuild);
  return isTempBlockCanBuild_;
}
void TerritoryManager::tempBlockCanBuild(bool canBuild) {
  LUA_SET(tempBlockCanBuild, canBuild);
  isTempBlockCanBuild_ = canBuild;
  SetTempRenderColor(VerdictColor());
}

void TerritoryManager::ClearObjData() {
  LUA_METHOD(ClearObjData);
  isTempBlockLoading_ = false;
  if (tempBlockAsset_) std::exchange(tempBlockAsset_, none)->Release();
  if (trsTempBlock_) engine::destroy(trsTempBlock_->object());
  trsTempBlock_ = none;
}

// Its border

// A border that shows is hidden by one run before the next one shows the new one.
void TerritoryManager::TakeTempRequests(const Held& held) {
  LUA_METHOD(TakeTempRequests, held);
  tempThreadBlock_ = tempBlock_;
  if (tempProcessList_.empty()) return;
  bool isCreate = tempProcessList_.back() == BlockWaitState::Create;
  tempProcessList_.clear();
  if (tempBlockState_ == TempBlockState::Show) {
    tempBlockState_ = TempBlockState::Hide;
    if (isCreate) tempProcessList_.push_back(BlockWaitState::Create);
  } else if (isCreate) {
    tempBlockState_ = TempBlockState::Show;
    needCalBlocks_ = true;
  }
}

void TerritoryManager::CalTempBlock(const Held& held) {
  LUA_METHOD(CalTempBlock, held);
  if (tempBlockState_ == TempBlockState::None) return;
  SetTempBlockHide(held);
  if (tempBlockState_ == TempBlockState::Show) SetTempBlockShow(held);
}

void TerritoryManager::SetTempBlockHide(const Held& held) {
  LUA_METHOD(SetTempBlockHide, held);
  if (tempBlockGroup_.empty()) return;
  ClearDrawList(held, tempConnectGroup);
  tempBlockGroup_.clear();
}

// Around the block together with the player's land beside it.
void TerritoryManager::SetTempBlockShow(const Held& held) {
  LUA_METHOD(SetTempBlockShow, held);
  const TerritoryBlock& block = tempThreadBlock_;
  const RectInt area = BlockRange(block);
  std::vector<int> keys;
  bool isActive = block.isStarter;
  int colorIndex = 0;
  auto join = [&](int x, int z) {
    const TerritoryBlock& side = BlockAt(x, z);
    if (side.groupId == 0 || side.unionUid != block.unionUid) return;
    if (!tempBlockGroup_.insert(side.groupId).second) return;
    if (side.isActive || block.isStarter) {
      isActive = true;
      colorIndex = side.colorIndex;
    }
    for (int key : groupedBlocks_[side.groupId].cells) {
      if (!area.contains({key >> 16, key & 0xFFFF})) keys.push_back(key);
    }
  };
  for (int x = area.x; x < area.right(); ++x) {
    join(x, area.y - 1);
    join(x, area.top());
  }
  for (int z = area.y; z < area.top(); ++z) {
    join(area.x - 1, z);
    join(area.right(), z);
  }
  if (tempBlockGroup_.empty()) return;
  GetBlockRangeKeys(area, [&](int x, int z) { keys.push_back(x << 16 | z); });
  UptDrawList(held, tempConnectGroup, keys, isActive ? colorIndex : inactiveColor,
              isActive ? MapAreaLineEnum::Solid : MapAreaLineEnum::Broken_Solid);
}

}  // namespace client
