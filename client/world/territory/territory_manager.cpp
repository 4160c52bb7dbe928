#include "client/world/territory/territory_manager.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/loom.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::RectInt;
using engine::Vec2;
using engine::Vec2i;

LUA_EXPOSE(TerritoryManager::TerritoryBlock);
LUA_EXPOSE(TerritoryManager::EAreaValidType);

namespace {

using Blocks = std::vector<TerritoryManager::TerritoryBlock>;

bool hasKey(int x, int z) { return 0 <= x && x <= UINT16_MAX && 0 <= z && z <= UINT16_MAX; }

void removeAt(Blocks& blocks, int x, int z) {
  std::erase_if(blocks,
                [=](const auto& block) { return block.centerX == x && block.centerZ == z; });
}

template <class T>
void moveTo(std::vector<T>& to, std::vector<T>& from) {
  to.insert(to.end(), from.begin(), from.end());
  from.clear();
}

}  // namespace

void TerritoryManager::OnMapLoad() {
  LUA_METHOD(OnMapLoad);
  if (paramsInit_) return;
  Vec2 size = MapConfigManager::Instance()->TerritoryMapSize;
  auto cells = [](float count) { return std::max(0, engine::toInt(engine::roundEven(count))); };
  mapSize_ = {cells(size.x), cells(size.y)};
  allBlocks_.assign(static_cast<size_t>(mapSize_.x) * mapSize_.y, {});
  scale_ = MapConfigManager::Instance()->TerritorySize;
  if (scale_ > 0) {
    paramsInit_ = true;
  } else {
    engine::Log::error("Territory scale is 0");
  }
}

void TerritoryManager::OnMapUnload() {
  LUA_METHOD(OnMapUnload);
  ClearObjData();
  std::set<int> lines;
  {
    std::lock_guard held(locker_);
    lines = ForgetLines(held);
  }
  DeleteLines(lines);
}

void TerritoryManager::OnGameUnload() {
  LUA_METHOD(OnGameUnload);
  EventManager::Instance()->RemoveListener(EEventType::CameraPreviewChange,
                                           {this, &TerritoryManager::UpdateViewMap});
  ClearObjData();
}

void TerritoryManager::Update() {
  LUA_METHOD(Update);
  if (!paramsInit_ || (!needCalBlocks_ && !viewChange_)) return;
  if (!locker_.try_lock()) return;  // a worker is at it: the next frame tries again
  {
    Held held(locker_, std::adopt_lock);
    TakeWaitingBlocks(held);
    TakeTempRequests(held);
    threadView_ = lastView_;
  }
  if (!allBlocksInit_) return;
  if (std::exchange(needCalBlocks_, false)) {
    Loom::RunAsync({this, &TerritoryManager::AsyncCalBelongs});
  } else {
    viewChange_ = false;
    Loom::RunAsync({this, &TerritoryManager::AsyncCalGroupsInView});
  }
}

void TerritoryManager::TakeWaitingBlocks(const Held& held) {
  LUA_METHOD(TakeWaitingBlocks, held);
  for (int key : waitThreadDelList_) {  // older blocks may still wait for a worker
    auto [x, z] = GameUtility::TerritoryKeyToPos(key);
    removeAt(waitDoneList_, x, z);
    removeAt(waitBuildList_, x, z);
  }
  for (const TerritoryBlock& done : waitThreadDoneList_) {
    removeAt(waitBuildList_, done.centerX, done.centerZ);
  }
  moveTo(waitDelList_, waitThreadDelList_);
  moveTo(waitDoneList_, waitThreadDoneList_);
  moveTo(waitBuildList_, waitThreadBuildList_);
}

void TerritoryManager::QueueOnMainThread(const Held& held, const int& era,
                                         Delegate<void()> action) {
  LUA_METHOD(QueueOnMainThread, held, era, action);
  Loom::QueueOnMainThread({this, [&era, then = era, action = std::move(action)] {
                             if (era == then) action();
                           }});
}

void TerritoryManager::InitData(const std::vector<engine::Color>& colors) {
  LUA_METHOD(InitData, colors);
  allColors_ = colors;
  EventManager::Instance()->AddListener(EEventType::CameraPreviewChange,
                                        {this, &TerritoryManager::UpdateViewMap});
}

void TerritoryManager::InitBlocks(Blocks doneBlocks, Blocks buildBlocks) {
  LUA_METHOD(InitBlocks, doneBlocks, buildBlocks);
  if (!doneBlocks.empty() || !buildBlocks.empty()) needCalBlocks_ = true;
  moveTo(waitThreadDoneList_, doneBlocks);
  moveTo(waitThreadBuildList_, buildBlocks);
  {
    std::lock_guard held(locker_);
    allBlocksInit_ = true;
  }
  UpdateViewMap(none);
}

void TerritoryManager::CreateBlock(int64_t unionUid, int x, int z, uint8_t size, uint8_t colorIndex,
                                   uint32_t version, bool isStarter) {
  LUA_METHOD(CreateBlock, unionUid, x, z, size, colorIndex, version, isStarter);
  if (!paramsInit_ || !hasKey(x, z)) return;
  TerritoryBlock block{.unionUid = unionUid,
                       .centerX = static_cast<uint16_t>(x),
                       .centerZ = static_cast<uint16_t>(z),
                       .size = size,
                       .colorIndex = colorIndex,
                       .version = version,
                       .isStarter = isStarter};
  if (version != 0) removeAt(waitThreadBuildList_, x, z);  // it is finished before anybody saw it
  (version == 0 ? waitThreadBuildList_ : waitThreadDoneList_).push_back(block);
  needCalBlocks_ = true;
}

void TerritoryManager::CreateBlockByWorldPos(int64_t unionUid, float worldX, float worldZ,
                                             uint8_t size, uint8_t colorIndex, uint32_t version,
                                             bool isStarter) {
  LUA_METHOD(CreateBlockByWorldPos, unionUid, worldX, worldZ, size, colorIndex, version, isStarter);
  Vec2i cell = CellPos(worldX, worldZ);
  CreateBlock(unionUid, cell.x, cell.y, size, colorIndex, version, isStarter);
}

void TerritoryManager::DelBlock(int x, int z) {
  LUA_METHOD(DelBlock, x, z);
  if (!paramsInit_ || !hasKey(x, z)) return;
  removeAt(waitThreadDoneList_, x, z);
  removeAt(waitThreadBuildList_, x, z);
  waitThreadDelList_.push_back(GameUtility::TerritoryPosToKey(x, z));
  needCalBlocks_ = true;
}

void TerritoryManager::DelBlockByWorldPos(float worldX, float worldZ) {
  LUA_METHOD(DelBlockByWorldPos, worldX, worldZ);
  Vec2i cell = CellPos(worldX, worldZ);
  DelBlock(cell.x, cell.y);
}

void TerritoryManager::ClearData() {
  LUA_METHOD(ClearData);
  if (!paramsInit_) return;
  std::set<int> lines;
  {
    std::lock_guard held(locker_);
    ClearLogicData(held);
    lines = ForgetLines(held);
    drawGroup_.clear();
  }
  DeleteLines(lines);
}

void TerritoryManager::ClearLogicData(const Held& held) {
  LUA_METHOD(ClearLogicData, held);
  ++blocksEra_;
  allBlocksInit_ = false;
  std::ranges::fill(allBlocks_, TerritoryBlock());
  allDoneBlocks_.clear();
  allBuildBlocks_.clear();
  groupedBlocks_.clear();
  receivedGroupId_.clear();
  for (Blocks* waiting :
       {&waitThreadDoneList_, &waitThreadBuildList_, &waitDoneList_, &waitBuildList_}) {
    waiting->clear();
  }
  waitThreadDelList_.clear();
  waitDelList_.clear();
  changedList_.clear();
  claimList_.clear();
  tempBlock_ = tempThreadBlock_ = {};
  tempBlockGroup_.clear();
  tempProcessList_.clear();
  tempBlockState_ = TempBlockState::None;
  isTempBlockCanBuild_ = isTempActive_ = false;
  version_ = 0;
  unionUid_ = 0;
  leagueUnionUid_.clear();
}

void TerritoryManager::SetVersion(int version) {
  LUA_METHOD(SetVersion, version);
  version_ = version;
}

int TerritoryManager::GetVersion() const {
  LUA_METHOD(GetVersion);
  return version_;
}

void TerritoryManager::SetPlayerData(int64_t unionUid, int serverId) {
  LUA_METHOD(SetPlayerData, unionUid, serverId);
  unionUid_ = unionUid;
}

void TerritoryManager::UnionJoinLeague(const std::vector<int64_t>& unionUid) {
  LUA_METHOD(UnionJoinLeague, unionUid);
  leagueUnionUid_.insert(unionUid.begin(), unionUid.end());
}

void TerritoryManager::ClearLeagueData() {
  LUA_METHOD(ClearLeagueData);
  leagueUnionUid_.clear();
}

int64_t TerritoryManager::GetBlockUnionUid(float worldX, float worldZ) {
  LUA_METHOD(GetBlockUnionUid, worldX, worldZ);
  Vec2i cell = CellPos(worldX, worldZ);
  std::lock_guard held(locker_);
  return BlockAt(cell.x, cell.y).unionUid;
}

int64_t TerritoryManager::GetActiveBlockUnionUid(float worldX, float worldZ) {
  LUA_METHOD(GetActiveBlockUnionUid, worldX, worldZ);
  Vec2i cell = CellPos(worldX, worldZ);
  std::lock_guard held(locker_);
  const TerritoryBlock& block = BlockAt(cell.x, cell.y);
  return block.isActive ? block.unionUid : 0;
}

std::vector<int64_t> TerritoryManager::GetConnectUnion(float worldX, float worldZ, int size) {
  LUA_METHOD(GetConnectUnion, worldX, worldZ, size);
  Vec2i cell = CellPos(worldX, worldZ);
  std::vector<int64_t> found;
  std::lock_guard held(locker_);
  auto addNeighbours = [&](int x, int z) {
    GetSideBlockPos(x, z, [&](int sideX, int sideZ) {
      const TerritoryBlock& side = BlockAt(sideX, sideZ);
      if (side.unionUid < 1 || !side.isActive) return;
      if (std::ranges::count(found, side.unionUid) == 0) found.push_back(side.unionUid);
    });
  };
  const TerritoryBlock& owner = BlockAt(cell.x, cell.y);
  if (owner.unionUid >= 1) {
    GetBlockRangeKeys(BlockRange(owner), [&](int x, int z) {
      const TerritoryBlock& block = BlockAt(x, z);
      bool isSame = block.centerX == owner.centerX && block.centerZ == owner.centerZ;
      if (block.groupId != 0 && isSame) addNeighbours(x, z);
    });
    return found;
  }
  for (const auto& [key, block] : allBuildBlocks_) {
    if (!Covers(block, cell)) continue;
    GetBlockRangeKeys(BlockRange(block), [&](int x, int z) {
      if (BlockAt(x, z).unionUid < 1) addNeighbours(x, z);
    });
  }
  return found;
}

Vec2i TerritoryManager::CellPos(float worldX, float worldZ) const {
  LUA_METHOD(CellPos, worldX, worldZ);
  auto cell = [this](float place) {
    float cell = std::floor(engine::divide(place, scale_, -1));
    return engine::toInt(std::clamp(cell, -1.f, UINT16_MAX + 1.f));
  };
  return {cell(worldX), cell(worldZ)};
}

Vec2 TerritoryManager::CellCenter(Vec2i cell) const {
  LUA_METHOD(CellCenter, cell);
  return Vec2{cell.x + 0.5f, cell.y + 0.5f} * scale_;
}

// An even square reaches one cell further to the upper right.
RectInt TerritoryManager::BlockRange(TerritoryBlock block) {
  LUA_STATIC(TerritoryManager, BlockRange, block);
  int half = (block.size - 1) / 2;
  return {block.centerX - half, block.centerZ - half, block.size, block.size};
}

// An even square counts without its last row and column here.
bool TerritoryManager::Covers(TerritoryBlock block, Vec2i cell) {
  LUA_STATIC(TerritoryManager, Covers, block, cell);
  if (block.size == 0) return false;
  int half = (block.size - 1) / 2;
  return std::abs(block.centerX - cell.x) <= half && std::abs(block.centerZ - cell.y) <= half;
}

RectInt TerritoryManager::InMap(RectInt area) const {
  LUA_METHOD(InMap, area);
  int left = std::max(area.x, 0), bottom = std::max(area.y, 0);
  return {left, bottom, std::min(area.right(), mapSize_.x) - left,
          std::min(area.top(), mapSize_.y) - bottom};
}

}  // namespace client

template class client::Singleton<client::TerritoryManager>;
