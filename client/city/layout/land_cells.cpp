/*
 * Marks the cells of a city that count as land in one flat table, built once from the buildings
 * and then asked cell by cell. The table is wider than the grid by a margin on each side, so both
 * the constructor and Contains shift columns and rows by cellsBeside.
 */
#include "client/city/layout/land_cells.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"

namespace client {

namespace {

constexpr int cellsBeside = 3;  // cells of land beyond each side of the grid
constexpr int landSide = GameDefine::CITY_BUILD_MAX_LENGTH + 2 * cellsBeside;

}  // namespace

bool HasLand(const LCityBuilding& building) {
  return building.buildingState() != BuildingState::Placing || building.multiSelected;
}

LandCells::LandCells(const OrderedMap<int64_t, Ref<LCityBuilding>>& buildings)
    : isLand_(static_cast<size_t>(landSide) * landSide) {
  for (const auto& [uid, building] : buildings) {
    if (!HasLand(*building)) continue;
    auto [column, row] = GameUtility::ConverBuildIndexToBuildPos(building->buildingIndex());
    auto [width, depth] = building->buildingSize;
    // Land reaches one cell beyond the footprint. A building at column 10 with width 2 gives left
    // = 12 and right = 16, so table columns 12 to 15, which are city columns 9 to 12.
    const int left = column + cellsBeside - 1, low = row + cellsBeside - 1;
    const int right = std::min(left + width + 2, landSide),
              top = std::min(low + depth + 2, landSide);
    for (int y = std::max(low, 0); y < top; ++y) {
      for (int x = std::max(left, 0); x < right; ++x) isLand_[y * landSide + x] = true;
    }
  }
}

bool LandCells::Contains(engine::Vec2i cell) const {
  const int x = cell.x + cellsBeside, y = cell.y + cellsBeside;
  // Both coordinates are checked before the table is read: a column too large would otherwise land
  // in the next row.
  return x >= 0 && y >= 0 && x < landSide && y < landSide && isLand_[y * landSide + x];
}

}  // namespace client
