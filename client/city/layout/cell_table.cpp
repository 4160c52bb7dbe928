/*
 * Keeps which building begins in which cell, and reckons the cell beside a building. Move and
 * Remove erase an entry only if it still holds that very building, so one that was displaced can't
 * drop the building that took its cell.
 */
#include "client/city/layout/cell_table.h"

#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"

namespace client {

void CellTable::Move(const Building& building) {
  if (At(building->lastBuildIndex) == building) buildings_.erase(building->lastBuildIndex);
  // A building with a negative index has no cell and stays out of the table.
  if (building->buildingIndex() >= 0) buildings_[building->buildingIndex()] = building;
}

void CellTable::Remove(const Building& building) {
  if (At(building->buildingIndex()) == building) buildings_.erase(building->buildingIndex());
}

void CellTable::Clear() { buildings_.clear(); }

CellTable::Building CellTable::At(int index) const {
  const Building* found = buildings_.find(index);
  return found ? *found : none;
}

int CellTable::Beside(int index, int direction, engine::Vec2i size) {
  using enum BuildingAroundType;
  constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
  auto fits = [](int length) { return length >= 1 && length <= side; };
  if (!IsCell(index) || !fits(size.x) || !fits(size.y)) return -1;
  int column = index % side, next = -1;
  // In rows of 55 with size 2 x 2, cell 112 is row 2, column 2: Up gives 110, Down 114, Left 2 and
  // Right 222. Up and Down need the column check, or cell 55 less 1 would wrap to the end of the
  // row before.
  switch (static_cast<BuildingAroundType>(direction)) {
    case Up: next = column >= size.x ? index - size.x : -1; break;
    case Down: next = column + size.x < side ? index + size.x : -1; break;
    case Left: next = index - side * size.y; break;
    case Right: next = index + side * size.y; break;
    default: break;
  }
  return IsCell(next) ? next : -1;
}

}  // namespace client
