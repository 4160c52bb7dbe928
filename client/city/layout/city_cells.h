#pragma once
#include "client/city/buildings/lcity_building.h"

// Where buildings stand in a city: places are those of their lowest corner, in the city's space.
namespace client {

// The nearest length that the side of a city can have, in cells.
int CitySide(int cells);
bool IsCell(int index);  // of the grid that all cities share
// The corner of a cell.
engine::Vec3 CellCorner(int index);
// The cell with its corner there, or -1 beside that grid.
int CellAt(const engine::Vec3& corner);
// From the lowest corner of that many cells to their middle.
engine::Vec3 HalfCells(const engine::Vec2i& size);
// Around that many cells from a corner on, flat on the ground.
engine::Box CellBox(const engine::Vec3& corner, const engine::Vec2i& size);
// Around the footprint of a building and that many more cells on each side.
engine::Box FootprintBox(int index, const engine::Vec2i& size, int more);
// Around a building, if it stood there.
engine::Box BoundsAt(const LCityBuilding& building, const engine::Vec3& corner);
// The nearest to a place first; those at the same distance keep their order.
void SortByDistance(std::vector<Ref<LCityBuilding>>& buildings, const engine::Vec3& place);

}  // namespace client
