#pragma once
#include "client/city/buildings/lcity_building.h"

// Where buildings stand in a city: places are those of their lowest corner, in the city's space.
namespace client {

// The nearest length that the side of a city can have, in cells.
int CitySide(int cells);
bool IsCell(int index);  // whether it is a cell of the grid that all cities share
// The lowest corner of a cell, in the city's space.
engine::Vec3 CellCorner(int index);
// The cell whose corner lies there, or -1 outside the grid.
int CellAt(const engine::Vec3& corner);
// The way from the lowest corner of an area of cells to its middle.
engine::Vec3 HalfCells(const engine::Vec2i& size);
// The box around an area of cells that begins at this corner, flat on the ground.
engine::Box CellBox(const engine::Vec3& corner, const engine::Vec2i& size);
// The box around a building's footprint, with `more` cells on each side.
engine::Box FootprintBox(int index, const engine::Vec2i& size, int more);
// The box that a building would fill if its corner stood there.
engine::Box BoundsAt(const LCityBuilding& building, const engine::Vec3& corner);
// Sorts buildings by their distance to a place; those at the same distance keep their order.
void SortByDistance(std::vector<Ref<LCityBuilding>>& buildings, const engine::Vec3& place);

}  // namespace client
