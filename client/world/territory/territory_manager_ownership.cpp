/*
 * Works out which block owns which map cell, and joins cells of one alliance that lie side by side
 * into groups, each with a border. AsyncCalBelongs drives it: blocks that come or go free cells
 * and list claims in claimList_, ClaimCells hands out the free cells, and FinishGroups turns the
 * groups in changedList_ into draw data. Blocks under construction come after that, as their
 * outlines need the final land. A group id of 0 stands for no group.
 */
#include <algorithm>

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::RectInt;

namespace {

// Must pack a place just like x << 16 | z, as CalDoneBlock and CountInactive compare the two: a
// centre at 3, 5 gives 3 * 65536 + 5 = 196613.
int keyOf(const TerritoryManager::TerritoryBlock& block) {
  return GameUtility::TerritoryPosToKey(block.centerX, block.centerZ);
}

}  // namespace

void TerritoryManager::AsyncCalBelongs() {
  LUA_METHOD(AsyncCalBelongs);
  std::lock_guard held(locker_);
  if (!allBlocksInit_) return;  // cleared meanwhile
  bool landChanged = CalChangedBlocks(held);
  bool buildAdded = AddBuildBlocks(held);
  // Deleting a construction alone needs no new outlines, since FreeCells looks only at owned
  // cells.
  if (landChanged || buildAdded) CalBuildBlocks(held);
  CalTempBlock(held);
  // The camera may stand still while the land changes, so the lines have to be looked at again.
  viewChange_ = true;
  QueueOnMainThread(held, blocksEra_, [count = CountInactive(held)] {
    LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::TerritoryBlockCalEnd, {count});
  });
}

bool TerritoryManager::CalChangedBlocks(const Held& held) {
  LUA_METHOD(CalChangedBlocks, held);
  bool landChanged = false;
  for (int key : std::exchange(waitDelList_, {})) {
    if (!DelBuildBlock(held, key)) landChanged |= CalDelBlock(held, key);
  }
  for (TerritoryBlock& block : std::exchange(waitDoneList_, {})) {
    int key = keyOf(block);
    block.groupId = 0;
    block.isActive = false;
    DelBuildBlock(held, key);
    auto known = allDoneBlocks_.find(key);
    if (known != allDoneBlocks_.end() && known->second == block) continue;  // it came twice
    CalDelBlock(held, key);
    allDoneBlocks_[key] = block;
    claimList_.push_back(key);
    // Versions below 2 also clear cells that others already hold, and get them because ClaimCells
    // puts low versions first. Later versions only fill what is free.
    if (block.version < 2) DissolveGroups(held, BlockRange(block));  // it takes precedence
    landChanged = true;
  }
  ClaimCells(held);
  FinishGroups(held);
  return landChanged;
}

bool TerritoryManager::DelBuildBlock(const Held& held, int key) {
  LUA_METHOD(DelBuildBlock, held, key);
  auto found = allBuildBlocks_.find(key);
  if (found == allBuildBlocks_.end()) return false;
  ReceiveGroup(held, found->second.groupId);
  allBuildBlocks_.erase(found);
  return true;
}

// Removes the block whose centre lies there. All others that could reach its cells claim again.
bool TerritoryManager::CalDelBlock(const Held& held, int key) {
  LUA_METHOD(CalDelBlock, held, key);
  auto found = allDoneBlocks_.find(key);
  if (found == allDoneBlocks_.end()) return false;
  RectInt area = BlockRange(found->second);
  allDoneBlocks_.erase(found);
  DissolveGroups(held, area);
  for (const auto& [center, block] : allDoneBlocks_) {
    // Blocks that had lost cells to the removed one may get them now, even if their own groups
    // weren't dissolved.
    if (BlockRange(block).overlaps(area)) claimList_.push_back(center);
  }
  return true;
}

// Frees the cells of all groups that touch an area, if only with a corner. Their blocks claim again.
void TerritoryManager::DissolveGroups(const Held& held, RectInt area) {
  LUA_METHOD(DissolveGroups, held, area);
  // One cell more on each side: an x of 10 and a width of 3 become 9 and 5.
  RectInt around{area.x - 1, area.y - 1, area.width + 2, area.height + 2};
  GetBlockRangeKeys(around, [&](int x, int z) {
    uint16_t group = BlockAt(x, z).groupId;
    if (group == 0) return;
    for (int key : groupedBlocks_[group].cells) {
      int center = keyOf(CellAt(key));
      // This skips only repeats in a row; ClaimCells drops the rest, as well as centres whose
      // block is gone.
      if (claimList_.empty() || claimList_.back() != center) claimList_.push_back(center);
      CellAt(key) = {};
    }
    ReceiveGroup(held, group);
  });
}

void TerritoryManager::ClaimCells(const Held& held) {
  LUA_METHOD(ClaimCells, held);
  std::vector<TerritoryBlock> claims;
  std::set<int> known;
  for (int center : claimList_) {
    auto found = allDoneBlocks_.find(center);
    if (found != allDoneBlocks_.end() && known.insert(center).second) {
      claims.push_back(found->second);
    }
  }
  claimList_.clear();
  // Lower versions claim first; equal ones keep the order in which they were listed.
  std::ranges::stable_sort(claims, {}, &TerritoryBlock::version);
  for (const TerritoryBlock& block : claims) CalDoneBlock(held, block);
}

// Takes the free cells of its square. Each joins the groups of its alliance beside it.
void TerritoryManager::CalDoneBlock(const Held& held, const TerritoryBlock& newBlock) {
  LUA_METHOD(CalDoneBlock, held, newBlock);
  const int center = keyOf(newBlock);
  GetBlockRangeKeys(BlockRange(newBlock), [&](int x, int z) {
    if (BlockAt(x, z).groupId != 0) return;
    uint16_t groupId = 0;
    GetSideBlockPos(x, z, [&](int sideX, int sideZ) {
      const TerritoryBlock& side = BlockAt(sideX, sideZ);
      if (side.groupId == groupId || side.groupId == 0) return;
      if (side.unionUid != newBlock.unionUid) return;
      // Between group 3 with 5 cells and group 7 with 9, the new cell links both: 3 goes into 7,
      // and 7 is the answer.
      groupId = groupId == 0 ? side.groupId : JoinGroups(held, groupId, side.groupId);
    });
    if (groupId == 0) groupId = GetNewGroupId(held);
    if (groupId == 0) return;
    int key = x << 16 | z;
    TerritoryBlock& cell = CellAt(key);
    cell = newBlock;
    cell.groupId = groupId;
    // Only the centre cell carries the mark, so a starter block that didn't get its centre
    // activates no group.
    cell.isStarter = newBlock.isStarter && key == center;
    // Taken after GetNewGroupId, which may resize groupedBlocks_ and so move its groups.
    Group& group = groupedBlocks_[groupId];
    group.cells.push_back(key);
    group.isActive |= cell.isStarter;
    group.colorIndex = newBlock.colorIndex;
    if (!group.hasChanged) NoteChange(held, groupId);
  });
}

// The smaller one goes into the larger one, whose id stays.
uint16_t TerritoryManager::JoinGroups(const Held& held, uint16_t one, uint16_t other) {
  LUA_METHOD(JoinGroups, held, one, other);
  if (groupedBlocks_[one].cells.size() < groupedBlocks_[other].cells.size()) std::swap(one, other);
  Group &larger = groupedBlocks_[one], &smaller = groupedBlocks_[other];
  for (int key : smaller.cells) CellAt(key).groupId = one;
  larger.cells.insert(larger.cells.end(), smaller.cells.begin(), smaller.cells.end());
  larger.isActive |= smaller.isActive;
  // Comes last, because it empties the smaller group, whose cells and activity had to be taken
  // over first.
  ReceiveGroup(held, other);
  return one;
}

uint16_t TerritoryManager::GetNewGroupId(const Held& held) {
  LUA_METHOD(GetNewGroupId, held);
  if (!receivedGroupId_.empty()) {
    uint16_t id = receivedGroupId_.back();
    receivedGroupId_.pop_back();
    return id;
  }
  // Freed ids are used up by now, so the list grows, up to id 65535. After that 0 tells the caller
  // that it gets no group.
  size_t id = std::max<size_t>(groupedBlocks_.size(), firstGroupId);
  if (id > UINT16_MAX) {  // counting would begin again
    engine::Log::error("TerritoryManager 新生成的组id " + std::to_string(firstGroupId) +
                       " 已经在列表里面！！！");
    return 0;
  }
  groupedBlocks_.resize(id + 1);
  return static_cast<uint16_t>(id);
}

// Frees the id for reuse but leaves the map's cells alone, so a caller must have cleared them or
// handed them over before.
void TerritoryManager::ReceiveGroup(const Held& held, uint16_t groupId) {
  LUA_METHOD(ReceiveGroup, held, groupId);
  Group& group = groupedBlocks_.at(groupId);
  group.cells.clear();
  group.isActive = false;
  receivedGroupId_.push_back(groupId);
  NoteChange(held, groupId);
}

// Lists a group once until FinishGroups resets the flag, even if its id is freed and given out
// again meanwhile.
void TerritoryManager::NoteChange(const Held& held, uint16_t groupId) {
  LUA_METHOD(NoteChange, held, groupId);
  if (!std::exchange(groupedBlocks_[groupId].hasChanged, true)) changedList_.push_back(groupId);
}

void TerritoryManager::FinishGroups(const Held& held) {
  LUA_METHOD(FinishGroups, held);
  for (uint16_t groupId : std::exchange(changedList_, {})) {
    Group& group = groupedBlocks_[groupId];
    group.hasChanged = false;
    for (int key : group.cells) CellAt(key).isActive = group.isActive;
    if (group.cells.empty()) {
      ClearDrawList(held, groupId);
    } else if (group.isActive) {
      UptDrawList(held, groupId, group.cells, group.colorIndex, MapAreaLineEnum::Solid);
    } else {
      UptDrawList(held, groupId, group.cells, inactiveColor, MapAreaLineEnum::Broken_Solid);
    }
  }
}

bool TerritoryManager::AddBuildBlocks(const Held& held) {
  LUA_METHOD(AddBuildBlocks, held);
  bool added = !waitBuildList_.empty();
  for (TerritoryBlock& block : std::exchange(waitBuildList_, {})) {
    auto known = allBuildBlocks_.find(keyOf(block));
    // A block that is reported again keeps its group and so its line; one that gets no id is
    // dropped.
    block.groupId = known != allBuildBlocks_.end() ? known->second.groupId : GetNewGroupId(held);
    if (block.groupId != 0) allBuildBlocks_[keyOf(block)] = block;
  }
  return added;
}

// Free land around all places where blocks are being built.
void TerritoryManager::CalBuildBlocks(const Held& held) {
  LUA_METHOD(CalBuildBlocks, held);
  for (const auto& [key, block] : allBuildBlocks_) {
    UptDrawList(held, block.groupId, FreeCells(held, block), block.colorIndex,
                MapAreaLineEnum::Broken);
  }
}

// Of a block's square, the nearest to its centre first.
std::vector<int> TerritoryManager::FreeCells(const Held& held, TerritoryBlock block) const {
  LUA_METHOD(FreeCells, held, block);
  RectInt area = InMap(BlockRange(block));
  std::vector<int> reached, free;
  std::unordered_set<int> known;
  auto reach = [&](int x, int z) {
    int key = x << 16 | z;
    if (area.contains({x, z}) && known.insert(key).second) reached.push_back(key);
  };
  reach(block.centerX, block.centerZ);
  // reach appends while this loop runs, so it goes by index. Taken cells are passed through, too,
  // which finds the free land behind them.
  for (size_t i = 0; i < reached.size(); ++i) {
    int x = reached[i] >> 16, z = reached[i] & 0xFFFF;
    if (BlockAt(x, z).unionUid < 1) free.push_back(reached[i]);
    GetSideBlockPos(x, z, reach);
  }
  return free;
}

// The player's blocks that don't reach a starter block.
int TerritoryManager::CountInactive(const Held& held) const {
  LUA_METHOD(CountInactive, held);
  int count = 0;
  for (const Group& group : groupedBlocks_) {
    if (group.cells.empty() || group.isActive) continue;
    auto blockAt = [this](int key) { return BlockAt(key >> 16, key & 0xFFFF); };
    if (blockAt(group.cells.front()).unionUid != unionUid_) continue;
    // Only at the centre cell does the block's key equal the cell's, so the nine cells of a 3 by 3
    // block count once, and a block that lost its centre isn't counted.
    count +=
        std::ranges::count_if(group.cells, [&](int key) { return keyOf(blockAt(key)) == key; });
  }
  return count;
}

}  // namespace client
