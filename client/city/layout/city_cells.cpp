/*
 * Turns cell indices into places and boxes in the city's space and back, on one square grid with
 * CITY_BUILD_MAX_LENGTH cells a side. Cells are numbered row by row, and the box functions build
 * on CellCorner and HalfCells, so corners and extents share one measure. Nothing here keeps state.
 */
#include "client/city/layout/city_cells.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"

using engine::Box;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

namespace client {

int CitySide(int cells) { return std::clamp(cells, 0, GameDefine::CITY_BUILD_MAX_LENGTH); }

bool IsCell(int index) {
  constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
  return index >= 0 && index < side * side;
}

Vec3 CellCorner(int index) {
  Vec2 corner = GameUtility::ConvertBuildIndexToCityPosition(index);
  return {corner.x, 0, corner.y};
}

int CellAt(const Vec3& corner) {
  constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
  Vec2 place = GameUtility::ConvertCityPositionToBuildPos({corner.x, corner.z});
  // Rounding absorbs small float errors: 2.9999 still means column 3, where cutting off would give
  // 2.
  int column = engine::toInt(engine::roundEven(place.x));
  int row = engine::toInt(engine::roundEven(place.y));
  // Column and row are checked apart, since column -1 in row 1 would otherwise pass as the last
  // cell of row 0.
  bool isInGrid = column >= 0 && row >= 0 && column < side && row < side;
  return isInGrid ? row * side + column : -1;
}

Vec3 HalfCells(const Vec2i& size) {
  constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
  return {static_cast<float>(size.x) * half, 0, static_cast<float>(size.y) * half};
}

Box CellBox(const Vec3& corner, const Vec2i& size) {
  Vec3 half = HalfCells(size);
  return {corner + half, half};
}

Box FootprintBox(int index, const Vec2i& size, int more) {
  Box box = CellBox(CellCorner(index), size);
  // Extents are half sizes, so one more cell on each side takes two half cells.
  return {box.center, box.extents + HalfCells({2 * more, 2 * more})};
}

Box BoundsAt(const LCityBuilding& building, const Vec3& corner) {
  return {corner + HalfCells(building.buildingSize), building.BuildingBounds.extents};
}

void SortByDistance(std::vector<Ref<LCityBuilding>>& buildings, const Vec3& place) {
  std::ranges::stable_sort(buildings, {}, [&](const Ref<LCityBuilding>& building) {
    Vec3 way = building->buildingLocalPos - place;
    return dot(way, way);
  });
}

}  // namespace client
