/*
 * Tracks which block of land owns each cell and turns that into borders. Update first has TakeNews
 * delete and add finished blocks, free the groups they disturb and let queued blocks claim cells
 * again. FinishGroups then writes the borders of changed groups, while Begin and OutlineBuildings
 * handle places still being built. A group is a connected set of cells of one alliance, and is
 * active if it holds the centre of a starter block. claims_, changed_ and releasedGroups_ carry
 * work from one step to the next.
 */
#include "client/world/territory/territory_land.h"

#include <algorithm>
#include <unordered_set>

#include "client/core/game_utility/game_utility.h"
#include "engine/base/log.h"

namespace client {

using engine::RectInt;
using engine::Vec2i;

namespace {

// Group 0 means that a cell has no group, and the other numbers below 10 are never given out.
constexpr int firstGroup = 10;

// Holds for z from 0 to 65535, as z is read back with & 0xFFFF. Cell (3, 5) has the key 196613.
int KeyOf(int x, int z) { return x << 16 | z; }
// Has to agree with KeyOf(x, z), because Claim and CountInactive compare the two to recognise a
// block's centre.
int KeyOf(const TerritoryBlock& block) {
  return GameUtility::TerritoryPosToKey(block.centerX, block.centerZ);
}

void RemoveAt(std::vector<TerritoryBlock>& blocks, int x, int z) {
  std::erase_if(blocks,
                [=](const auto& block) { return block.centerX == x && block.centerZ == z; });
}

// Visits the cells that share an edge with a cell: above, right, below, left.
template <class Visit>
void EachSide(int x, int z, Visit visit) {
  visit(x, z + 1);
  visit(x + 1, z);
  visit(x, z - 1);
  visit(x - 1, z);
}

// The cells that a block may claim. An even square reaches one cell further to the upper right.
RectInt SquareOf(const TerritoryBlock& block) {
  // With the centre at x = 5, size 3 spans 4 to 6 and size 4 spans 4 to 7.
  int half = (block.size - 1) / 2;
  return {block.centerX - half, block.centerZ - half, block.size, block.size};
}

// Whether a block covers a cell. An even square counts without its last row and column here.
bool Covers(const TerritoryBlock& block, Vec2i cell) {
  if (block.size == 0) return false;
  int half = (block.size - 1) / 2;
  return std::abs(block.centerX - cell.x) <= half && std::abs(block.centerZ - cell.y) <= half;
}

}  // namespace

// What the rules tell of blocks of land

void TerritoryNews::Add(const TerritoryBlock& block) {
  // The block is finished now.
  if (block.version != 0) RemoveAt(begun, block.centerX, block.centerZ);
  (block.version == 0 ? begun : done).push_back(block);
}

// The key is kept apart because TakeNews applies deletions first: a block added before the
// deletion is removed here, and one added after it survives.
void TerritoryNews::Delete(int x, int z) {
  RemoveAt(done, x, z);
  RemoveAt(begun, x, z);
  deleted.push_back(GameUtility::TerritoryPosToKey(x, z));
}

// The later deletions go first, so that they strike what is here already but not the later blocks
// themselves.
void TerritoryNews::Append(TerritoryNews later) {
  for (int key : later.deleted) {
    auto [x, z] = GameUtility::TerritoryKeyToPos(key);
    Delete(x, z);
  }
  for (const TerritoryBlock& block : later.done) RemoveAt(begun, block.centerX, block.centerZ);
  done.insert(done.end(), later.done.begin(), later.done.end());
  begun.insert(begun.end(), later.begun.begin(), later.begun.end());
}

// Blocks still waiting for Update would otherwise bring the old colour with them.
void TerritoryNews::Recolor(int64_t unionUid, uint8_t colorIndex) {
  for (std::vector<TerritoryBlock>* blocks : {&done, &begun}) {
    for (TerritoryBlock& block : *blocks) {
      if (block.unionUid == unionUid) block.colorIndex = colorIndex;
    }
  }
}

// Who owns which cell

TerritoryLand::TerritoryLand(Vec2i size)
    : size_(size), cells_(static_cast<size_t>(size.x + 2) * (size.y + 2)) {}

// FinishGroups runs before OutlineBuildings because both write borders. A number freed by TakeNews
// may go to a new building at once, and its outline must not be erased afterwards.
void TerritoryLand::Update(TerritoryNews news, TerritoryBorders& borders) {
  bool hasChanged = TakeNews(news);
  FinishGroups(borders);
  hasChanged |= Begin(news.begun);
  if (hasChanged) OutlineBuildings(borders);
}

// Takes the news over. True when some cell may have another owner.
bool TerritoryLand::TakeNews(TerritoryNews& news) {
  bool hasChanged = false;
  for (int key : news.deleted) {
    // Deleting a place that is being built changes no cell's owner, so the other outlines stay
    // right.
    if (!DeleteBuilding(key)) hasChanged |= DeleteDone(key);
  }
  for (TerritoryBlock& block : news.done) {
    int key = KeyOf(block);
    // Blocks in done_ have both cleared as well, so neither can make a repeated block look new.
    block.groupId = 0;
    block.isActive = false;
    DeleteBuilding(key);
    auto known = done_.find(key);
    if (known != done_.end()) {
      if (known->second == block) continue;  // the block came twice
      DeleteDone(key);
    }
    done_.emplace(key, block);
    claims_.push_back(key);
    // Frees the groups around the block so that it can win cells already taken, as ClaimCells
    // serves lower versions first. Blocks from version 2 on get only what is free.
    if (block.version < 2) Dissolve(SquareOf(block));  // the block takes precedence
    hasChanged = true;
  }
  ClaimCells();
  return hasChanged;
}

bool TerritoryLand::DeleteBuilding(int key) {
  auto found = building_.find(key);
  if (found == building_.end()) return false;
  Release(found->second.groupId);
  building_.erase(found);
  return true;
}

// Removes the block whose centre lies at this key. All others that could reach its cells
// claim again.
bool TerritoryLand::DeleteDone(int key) {
  auto found = done_.find(key);
  if (found == done_.end()) return false;
  RectInt area = SquareOf(found->second);
  done_.erase(found);
  Dissolve(area);
  // Dissolve queues only blocks that own cells in the groups it frees. A block that had lost its
  // whole square to the deleted one owns none, and is found here.
  for (const auto& [center, block] : done_) {
    if (SquareOf(block).overlaps(area)) claims_.push_back(center);
  }
  return true;
}

// Frees the cells of all groups that touch an area, if only with a corner. Their blocks
// claim again.
void TerritoryLand::Dissolve(RectInt area) {
  RectInt around{area.x - 1, area.y - 1, area.width + 2, area.height + 2};
  EachCell(around, [&](int x, int z) {
    uint16_t group = BlockAt(x, z).groupId;
    if (group == 0) return;
    for (int key : groups_[group].cells) {
      // The centre has to be read before the cell is cleared. Only direct repeats are skipped
      // here; ClaimCells drops the others.
      int center = KeyOf(CellAt(key));
      if (claims_.empty() || claims_.back() != center) claims_.push_back(center);
      CellAt(key) = {};
    }
    Release(group);
  });
}

// Centres are looked up only now, so a block deleted since it was queued claims nothing, and a
// replaced one claims with its new data. Among equal versions, the one queued first goes first.
void TerritoryLand::ClaimCells() {
  std::vector<TerritoryBlock> claims;
  std::unordered_set<int> known;
  for (int center : claims_) {
    auto found = done_.find(center);
    if (found != done_.end() && known.insert(center).second) claims.push_back(found->second);
  }
  claims_.clear();
  std::ranges::stable_sort(claims, {}, &TerritoryBlock::version);
  for (const TerritoryBlock& block : claims) Claim(block);
}

// Lets a block take the free cells of its square. Each cell joins the groups of its
// alliance beside it.
void TerritoryLand::Claim(const TerritoryBlock& block) {
  const int center = KeyOf(block);
  EachCell(SquareOf(block), [&](int x, int z) {
    TerritoryBlock& cell = cells_[PlaceOf(x, z)];
    if (cell.groupId != 0) return;
    uint16_t groupId = 0;
    // Say the cell lies between group 10 with 3 cells and group 12 with 5, both of the block's
    // alliance. Join answers 12, the cell goes there, and 10 becomes free for reuse.
    for (int way : {1, Column(), -1, -Column()}) {
      const TerritoryBlock& side = (&cell)[way];
      if (side.groupId == groupId || side.groupId == 0 || side.unionUid != block.unionUid) continue;
      groupId = groupId == 0 ? side.groupId : Join(groupId, side.groupId);
    }
    if (groupId == 0) groupId = NewGroup();
    if (groupId == 0) return;
    int key = KeyOf(x, z);
    cell = block;
    cell.groupId = groupId;
    cell.isStarter = block.isStarter && key == center;
    Group& group = groups_[groupId];
    group.cells.push_back(key);
    group.isActive |= cell.isStarter;
    group.colorIndex = block.colorIndex;
    if (!group.hasChanged) NoteChange(groupId);
  });
}

// Joins two groups: the smaller one goes into the larger one, whose number stays.
uint16_t TerritoryLand::Join(uint16_t one, uint16_t other) {
  // The two numbers must differ, which Claim sees to; otherwise a group in use would be released.
  // Claim also notes the change of the group that stays, once it adds its cell.
  if (groups_[one].cells.size() < groups_[other].cells.size()) std::swap(one, other);
  Group &larger = groups_[one], &smaller = groups_[other];
  for (int key : smaller.cells) CellAt(key).groupId = one;
  larger.cells.insert(larger.cells.end(), smaller.cells.begin(), smaller.cells.end());
  larger.isActive |= smaller.isActive;
  Release(other);
  return one;
}

// A block already known keeps its number, so that news about it changes the same line. If no
// number is left, a new block is not kept.
bool TerritoryLand::Begin(const std::vector<TerritoryBlock>& blocks) {
  for (TerritoryBlock block : blocks) {
    auto known = building_.find(KeyOf(block));
    block.groupId = known != building_.end() ? known->second.groupId : NewGroup();
    if (block.groupId != 0) building_[KeyOf(block)] = block;
  }
  return !blocks.empty();
}

// Groups of connected cells

uint16_t TerritoryLand::NewGroup() {
  if (!releasedGroups_.empty()) {
    uint16_t id = releasedGroups_.back();
    releasedGroups_.pop_back();
    return id;
  }
  size_t id = std::max<size_t>(groups_.size(), firstGroup);
  if (id > UINT16_MAX) {  // numbers of groups would begin again at 0
    engine::Log::error("TerritoryManager 新生成的组id " + std::to_string(firstGroup) +
                       " 已经在列表里面！！！");
    return 0;
  }
  groups_.resize(id + 1);
  return static_cast<uint16_t>(id);
}

// The number is up for reuse at once, so a group must be released only once and its number not
// used afterwards.
void TerritoryLand::Release(uint16_t group) {
  groups_.at(group).cells.clear();
  groups_[group].isActive = false;
  releasedGroups_.push_back(group);
  NoteChange(group);
}

void TerritoryLand::NoteChange(uint16_t group) {
  if (!std::exchange(groups_[group].hasChanged, true)) changed_.push_back(group);
}

void TerritoryLand::FinishGroups(TerritoryBorders& borders) {
  for (uint16_t id : std::exchange(changed_, {})) {
    Group& group = groups_[id];
    group.hasChanged = false;
    for (int key : group.cells) CellAt(key).isActive = group.isActive;
    if (group.cells.empty()) {
      borders.Erase(id);
    } else if (group.isActive) {
      borders.Set(id, {group.cells, group.colorIndex, MapAreaLineEnum::Solid});
    } else {
      borders.Set(id, {group.cells, TerritoryBorder::inactiveColor, MapAreaLineEnum::Broken_Solid});
    }
  }
}

// Free land around all places where blocks are being built.
void TerritoryLand::OutlineBuildings(TerritoryBorders& borders) const {
  for (const auto& [key, block] : building_) {
    std::vector<int> free = FreeCells(block);
    if (free.empty()) {
      borders.Erase(block.groupId);
    } else {
      borders.Set(block.groupId, {std::move(free), block.colorIndex, MapAreaLineEnum::Broken});
    }
  }
}

// The free cells of a block's square, the nearest to its centre first.
std::vector<int> TerritoryLand::FreeCells(const TerritoryBlock& block) const {
  RectInt area = InMap(SquareOf(block));
  std::vector<int> reached, free;
  std::unordered_set<int> known;
  auto reach = [&](int x, int z) {
    int key = KeyOf(x, z);
    if (area.contains({x, z}) && known.insert(key).second) reached.push_back(key);
  };
  reach(block.centerX, block.centerZ);
  // reached grows inside the loop, so it is read by index. Owned cells are left out of the answer
  // but still passed through, so that free cells behind them are found.
  for (size_t i = 0; i < reached.size(); ++i) {
    int x = reached[i] >> 16, z = reached[i] & 0xFFFF;
    if (BlockAt(x, z).unionUid < 1) free.push_back(reached[i]);
    EachSide(x, z, reach);
  }
  return free;
}

std::vector<int> TerritoryLand::Recolor(int64_t unionUid, uint8_t colorIndex) {
  std::vector<int> lines;
  auto change = [=](TerritoryBlock& block) {
    if (block.unionUid == unionUid) block.colorIndex = colorIndex;
  };
  for (auto& [key, block] : done_) change(block);
  for (auto& [key, block] : building_) {
    change(block);
    if (block.unionUid == unionUid) lines.push_back(block.groupId);
  }
  for (size_t id = 0; id < groups_.size(); ++id) {
    Group& group = groups_[id];
    // One cell speaks for the whole group, as Claim puts only cells of one alliance together.
    if (group.cells.empty() || CellAt(group.cells.front()).unionUid != unionUid) continue;
    for (int key : group.cells) change(CellAt(key));
    group.colorIndex = colorIndex;
    // Inactive groups keep the colour of inactive land, so their lines are not reported.
    if (group.isActive) lines.push_back(static_cast<int>(id));
  }
  return lines;
}

// Questions about the land

RectInt TerritoryLand::InMap(RectInt area) const {
  // On a larger map, an area from x = -1 with width 3 becomes x = 0 with width 2. One wholly
  // outside gets a width or height of 0 or less.
  int left = std::max(area.x, 0), bottom = std::max(area.y, 0);
  return {left, bottom, std::min(area.right(), size_.x) - left,
          std::min(area.top(), size_.y) - bottom};
}

bool TerritoryLand::IsBuilding(Vec2i cell) const {
  return std::ranges::any_of(building_,
                             [=](const auto& entry) { return Covers(entry.second, cell); });
}

bool TerritoryLand::IsLinked(Vec2i cell, int64_t unionUid) const {
  bool isLinked = false;
  // A free cell of this 3 by 3 square counts if it shares an edge with active land of the
  // alliance. Land that touches only a corner of the square does not.
  EachCell({cell.x - 1, cell.y - 1, 3, 3}, [&](int x, int z) {
    if (BlockAt(x, z).unionUid >= 1) return;
    EachSide(x, z, [&](int sideX, int sideZ) {
      const TerritoryBlock& side = BlockAt(sideX, sideZ);
      if (side.unionUid >= 1 && side.isActive && side.unionUid == unionUid) isLinked = true;
    });
  });
  return isLinked;
}

std::vector<int64_t> TerritoryLand::NeighboursOf(Vec2i cell) const {
  std::vector<int64_t> found;
  auto addNeighbours = [&](int x, int z) {
    EachSide(x, z, [&](int sideX, int sideZ) {
      const TerritoryBlock& side = BlockAt(sideX, sideZ);
      if (side.unionUid < 1 || !side.isActive) return;
      if (std::ranges::count(found, side.unionUid) == 0) found.push_back(side.unionUid);
    });
  };
  const TerritoryBlock& owner = At(cell);
  if (owner.unionUid >= 1) {
    EachCell(SquareOf(owner), [&](int x, int z) {
      const TerritoryBlock& block = BlockAt(x, z);
      // The square may hold cells of other blocks, which are left out. A side may also be the
      // owner's own land, so its alliance can be in the answer.
      bool isSame = block.centerX == owner.centerX && block.centerZ == owner.centerZ;
      if (block.groupId != 0 && isSame) addNeighbours(x, z);
    });
    return found;
  }
  for (const auto& [key, block] : building_) {
    if (!Covers(block, cell)) continue;
    EachCell(SquareOf(block), [&](int x, int z) {
      if (BlockAt(x, z).unionUid < 1) addNeighbours(x, z);
    });
  }
  return found;
}

int TerritoryLand::CountInactive(int64_t unionUid) const {
  int count = 0;
  for (const Group& group : groups_) {
    if (group.cells.empty() || group.isActive) continue;
    auto blockAt = [this](int key) { return BlockAt(key >> 16, key & 0xFFFF); };
    if (blockAt(group.cells.front()).unionUid != unionUid) continue;
    // Counts blocks by their centre cells: the nine cells of a 3 by 3 block count once, and a
    // block that does not hold its own centre is not counted.
    count +=
        std::ranges::count_if(group.cells, [&](int key) { return KeyOf(blockAt(key)) == key; });
  }
  return count;
}

std::set<int> TerritoryLand::GroupsIn(RectInt area) const {
  std::set<int> groups;
  int last = 0;
  EachCell(area, [&](int x, int z) {
    int group = BlockAt(x, z).groupId;
    // Saves inserting the same group for a run of cells. Group 0 can get in after an owned cell,
    // but it has no border, so TerritoryBorders::Show would drop it.
    if (group != std::exchange(last, group)) groups.insert(group);
  });
  for (const auto& [key, block] : building_) {
    if (SquareOf(block).overlaps(area)) groups.insert(block.groupId);
  }
  return groups;
}

// Works out the line as if the block stood already, without changing any cell. Only groups that
// share an edge with the square join, not those at its corners.
TerritoryLand::Extension TerritoryLand::Extend(const TerritoryBlock& block) const {
  const RectInt area = SquareOf(block);
  Extension extension;
  std::vector<int>& cells = extension.border.cells;
  bool isActive = block.isStarter;
  int colorIndex = 0;
  auto join = [&](int x, int z) {
    const TerritoryBlock& side = BlockAt(x, z);
    if (side.groupId == 0 || side.unionUid != block.unionUid) return;
    if (!extension.groups.insert(side.groupId).second) return;
    if (side.isActive || block.isStarter) {
      isActive = true;
      colorIndex = side.colorIndex;
    }
    for (int key : groups_[side.groupId].cells) {
      // Cells inside the square are left out here, because the whole square is added once at the
      // end.
      if (!area.contains({key >> 16, key & 0xFFFF})) cells.push_back(key);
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
  if (extension.groups.empty()) return extension;
  EachCell(area, [&](int x, int z) { cells.push_back(KeyOf(x, z)); });
  // If the result is active, a joined group has set the colour: an active one, or any if the block
  // is a starter.
  extension.border.colorIndex = isActive ? colorIndex : TerritoryBorder::inactiveColor;
  extension.border.type = isActive ? MapAreaLineEnum::Solid : MapAreaLineEnum::Broken_Solid;
  return extension;
}

}  // namespace client
