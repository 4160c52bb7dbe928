#pragma once
#include "client/city/buildings/lcity_building.h"
#include "client/core/collections/ordered_map.h"

namespace client {

// Whether the ground below a building belongs to it. One that is lifted has none; those of a selected
// line keep theirs.
bool HasLand(const LCityBuilding& building);

// Which cells of a city are land: those on which buildings stand, and those right beside them.
// Whoever paints the land of many buildings works them out once.
class LandCells {
 public:
  explicit LandCells(const OrderedMap<int64_t, Ref<LCityBuilding>>& buildings);

  // Whether a cell is land, by its column and row. It may also lie right beside the grid.
  bool Contains(engine::Vec2i cell) const;

 private:
  std::vector<uint8_t> isLand_;
};

}  // namespace client
