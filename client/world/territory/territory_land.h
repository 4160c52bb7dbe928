#pragma once
#include <map>
#include <set>
#include <vector>

#include "client/world/territory/territory_borders.h"
#include "client/world/territory/territory_manager.h"

namespace client {

using TerritoryBlock = TerritoryManager::TerritoryBlock;

// What the rules have told of blocks since the land was worked out last.
struct TerritoryNews {
  void Add(const TerritoryBlock& block);
  void Delete(int x, int z);
  void Append(TerritoryNews later);
  void Recolor(int64_t unionUid, uint8_t colorIndex);

  std::vector<int> deleted;  // keys of the centres of deleted blocks; these count before all others
  std::vector<TerritoryBlock> done, begun;
};

// Whose land each cell of the map is. Blocks claim cells; connected cells of one alliance are a
// group, which is active while it reaches a starter block and has one border. A cell outside the
// map reads as free.
struct TerritoryLand {
  static constexpr int newBlockGroup = 1;  // number of the border that `Extend` answers

  explicit TerritoryLand(engine::Vec2i size = {});  // a map of so many columns and rows, all free

  void Update(TerritoryNews news, TerritoryBorders& borders);
  // Changes an alliance's colour. Answers the groups whose line changes its colour, too.
  std::vector<int> Recolor(int64_t unionUid, uint8_t colorIndex);

  const TerritoryBlock& At(engine::Vec2i cell) const { return BlockAt(cell.x, cell.y); }
  // Whether a block under construction lies there.
  bool IsBuilding(engine::Vec2i cell) const;
  // Whether free land at the cell, or right beside it, touches active land of the alliance.
  bool IsLinked(engine::Vec2i cell, int64_t unionUid) const;
  // The alliances whose active land touches the block at a cell.
  std::vector<int64_t> NeighboursOf(engine::Vec2i cell) const;
  // How many blocks of the alliance don't reach a starter block.
  int CountInactive(int64_t unionUid) const;
  // The groups of which an area shows some cell.
  std::set<int> GroupsIn(engine::RectInt area) const;

  // The border that the alliance's land beside a new block would get, and the groups that it would
  // join. None of these when there is no such land.
  struct Extension {
    std::set<int> groups;
    TerritoryBorder border;
  };
  Extension Extend(const TerritoryBlock& block) const;

 private:
  struct Group {
    std::vector<int> cells;  // keys of the group's cells
    bool isActive = false;
    uint8_t colorIndex = 0;  // colour of the block that joined last
    bool hasChanged = false;
  };

  const TerritoryBlock& BlockAt(int x, int z) const {
    static constexpr TerritoryBlock free{};
    bool isInMap = x >= 0 && z >= 0 && x < size_.x && z < size_.y;
    return isInMap ? cells_[PlaceOf(x, z)] : free;
  }
  // The place of a map's cell in the list. There it has four neighbours also at the map's edge.
  int Column() const { return size_.y + 2; }
  int PlaceOf(int x, int z) const { return (x + 1) * Column() + z + 1; }
  TerritoryBlock& CellAt(int key) { return cells_[PlaceOf(key >> 16, key & 0xFFFF)]; }
  engine::RectInt InMap(engine::RectInt area) const;
  // Visits the cells of an area, column by column.
  template <class Visit>
  void EachCell(const engine::RectInt& area, Visit visit) const {
    engine::RectInt cells = InMap(area);
    for (int x = cells.x; x < cells.right(); ++x) {
      for (int z = cells.y; z < cells.top(); ++z) visit(x, z);
    }
  }

  bool TakeNews(TerritoryNews& news);
  bool DeleteDone(int key);
  bool DeleteBuilding(int key);
  void Dissolve(engine::RectInt area);
  void ClaimCells();
  void Claim(const TerritoryBlock& block);
  uint16_t Join(uint16_t one, uint16_t other);
  bool Begin(const std::vector<TerritoryBlock>& blocks);
  uint16_t NewGroup();
  void Release(uint16_t group);
  void NoteChange(uint16_t group);
  void FinishGroups(TerritoryBorders& borders);
  void OutlineBuildings(TerritoryBorders& borders) const;
  std::vector<int> FreeCells(const TerritoryBlock& block) const;

  engine::Vec2i size_;
  std::vector<TerritoryBlock> cells_;              // column by column, with a rim that stays free
  std::map<int, TerritoryBlock> done_, building_;  // blocks by the key of their centre
  std::vector<Group> groups_;                      // groups by number; released ones are empty
  std::vector<uint16_t> releasedGroups_;           // numbers to be given again

  // The lists of an update, which nobody needs afterwards:
  std::vector<int> claims_;        // centres of blocks that claim their cells
  std::vector<uint16_t> changed_;  // groups that have changed
};

}  // namespace client
