// Road tiles take the shape that fits their neighbours, and the next tile goes on with the road.
#include <algorithm>
#include <array>

#include "client/city/layout/city_building_builder.h"

using engine::Vec2i;

namespace client {
namespace {

// Each direction is a bit of its own, so neighbours add up to one mask: up and right together give
// 18.
constexpr int up = 2, down = 4, left = 8, right = 16;  // values of BuildingAroundType

}  // namespace

int CityBuildingBuilder::GetAroundTypeByBuildingIndex(const Building& building, bool sameState,
                                                      int curIndex,
                                                      Out<Buildings> aroundList) const {
  LUA_METHOD(GetAroundTypeByBuildingIndex, building, sameState, curIndex, aroundList);
  int types = 0;
  aroundList->clear();
  for (int direction : {up, down, left, right}) {
    // The lookup starts from curIndex instead of the building's own cell, so callers can also ask
    // about the place it has left.
    Building next = cells_.At(CellTable::Beside(curIndex, direction, building->buildingSize));
    if (!next || next->buildType != building->buildType) continue;
    // Seen from an earlier place, the cell beside it may hold the building itself, which must not
    // count as its own neighbour.
    if (next->uniqueId == building->uniqueId) continue;
    if (sameState && next->buildingState() != building->buildingState()) continue;
    types |= direction;
    aroundList->push_back(next);
  }
  return types;
}

void CityBuildingBuilder::ShapeRoad(const Building& building, bool sameState) {
  LUA_METHOD(ShapeRoad, building, sameState);
  // The road tile went while its neighbours changed.
  if (Find(building->uniqueId) != building) return;
  Buildings around;
  // The mask follows from the tile's current cell; the list of neighbours is needed only for the
  // call.
  building->ChangeRoadModelPlace(
      GetAroundTypeByBuildingIndex(building, sameState, building->buildingIndex(), around));
}

void CityBuildingBuilder::ChangeAroundBuildings(const Building& building, bool changeAround,
                                                bool changeSelf, bool changeLastAround,
                                                bool sameState) {
  LUA_METHOD(ChangeAroundBuildings, building, changeAround, changeSelf, changeLastAround,
             sameState);
  auto shapeOthers = [&](const Buildings& around) {
    for (const Building& neighbour : around) {
      // Tiles of the current line are left out here, so this call doesn't reshape them as
      // neighbours.
      if (!line_.Contains(neighbour)) ShapeRoad(neighbour, sameState);
    }
  };
  Buildings around;
  if (changeLastAround) {
    // The tiles at the last place come first: they lose a neighbour and have to be shaped without
    // it. The list is then filled again for the current place.
    GetAroundTypeByBuildingIndex(building, sameState, building->lastBuildIndex, around);
    shapeOthers(around);
  }
  // Asked even if only one of the two flags is set, as the call yields both the neighbours and the
  // tile's own mask.
  int types = GetAroundTypeByBuildingIndex(building, sameState, building->buildingIndex(), around);
  if (changeAround) shapeOthers(around);
  if (changeSelf) building->ChangeRoadModelPlace(types);
}

// A dragged road tile joins only other dragged ones, and those that stay close the gap.
void CityBuildingBuilder::OnChangeBuildingModel(const Building& building) {
  LUA_METHOD(OnChangeBuildingModel, building);
  ChangeAroundBuildings(building, true, true, true, true);
  Buildings around;
  GetAroundTypeByBuildingIndex(building, false, building->buildingIndex(), around);
  // The first call reached only neighbours in the same state. This pass takes those in any state
  // and shapes each by its own state, so a resting tile lets go of a dragged one.
  for (const Building& neighbour : around) ShapeRoad(neighbour, true);
}

void CityBuildingBuilder::GetBuildingsLineList(const Building& building, int direction,
                                               Buildings& list) const {
  LUA_METHOD(GetBuildingsLineList, building, direction, list);
  // Up and down are swapped in this function.
  if (direction == up || direction == down) direction ^= up | down;
  int index = building->buildingIndex();
  for (Building next = building; next && next->buildType == building->buildType;) {
    // The list may already hold tiles from a walk the other way, and the starting tile comes up in
    // both.
    if (!std::ranges::count(list, next)) list.push_back(next);
    // Steps by the size of the tile just visited, so the walk ends at the first gap or at a
    // building of another type.
    index = CellTable::Beside(index, direction, next->buildingSize);
    next = cells_.At(index);
  }
}

CityBuildingBuilder::Buildings CityBuildingBuilder::GetJuxtapositionBuildingList(
    const Building& building, BuildingDirection direction) const {
  LUA_METHOD(GetJuxtapositionBuildingList, building, direction);
  Buildings line;
  bool isRow = direction == BuildingDirection::Row;
  if (!isRow && direction != BuildingDirection::Column) return line;
  // Both walks start at the building, so the result isn't sorted by place: for tiles A, B, C in a
  // row, starting at B gives B, A, C. Its size is still the length of the line.
  GetBuildingsLineList(building, isRow ? left : up, line);
  GetBuildingsLineList(building, isRow ? right : down, line);
  return line;
}

bool CityBuildingBuilder::CheckDirectionVaild(int curBuildIndex, int direction, Vec2i size,
                                              Out<int> nextBuildingIndex) const {
  LUA_METHOD(CheckDirectionVaild, curBuildIndex, direction, size, nextBuildingIndex);
  // Written even if the answer is false, so the index is only of use after a true result.
  nextBuildingIndex = CellTable::Beside(curBuildIndex, direction, size);
  return *nextBuildingIndex >= 0 && CheckIndexVaildPlaceArena(*nextBuildingIndex, size);
}

int CityBuildingBuilder::FindVaildArenaAutoPlaceBuilding(const Building& building) const {
  LUA_METHOD(FindVaildArenaAutoPlaceBuilding, building);
  if (!building) return MiddleCell;
  int index = building->buildingIndex();
  Vec2i size = building->buildingSize;
  Buildings around;
  int types = GetAroundTypeByBuildingIndex(building, false, index, around);
  // The next tile goes on with the longer line of road first.
  size_t row = GetJuxtapositionBuildingList(building, BuildingDirection::Row).size();
  // Both lines include the tile itself, so a lone tile compares 1 with 1. A tie goes to the
  // column, and down is tried first.
  size_t column = GetJuxtapositionBuildingList(building, BuildingDirection::Column).size();
  constexpr std::array alongRow{left, right, down, up}, alongColumn{down, up, left, right};
  for (int direction : row > column ? alongRow : alongColumn) {
    int next = -1;
    // Sides with a road of the same type are skipped at once; other obstacles are left to
    // CheckDirectionVaild. With neighbours up and down the mask is 6, which leaves left and then
    // right.
    bool isFree = (types & direction) == 0;
    if (isFree && CheckDirectionVaild(index, direction, size, next)) return next;
  }
  // Closed in on all sides, the road can't go on here, so the next tile is looked for around the
  // middle of the screen.
  return FindVaildArenaPlaceBuilding(size.x, size.y);
}

}  // namespace client
