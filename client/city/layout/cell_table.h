#pragma once
#include "client/city/buildings/lcity_building.h"
#include "client/core/collections/ordered_map.h"

namespace client {

// Which building of a city begins in which cell.
class CellTable {
 public:
  using Building = Ref<LCityBuilding>;

  // Moves a building from its last cell to its present one, where it takes the place of another.
  void Move(const Building& building);
  void Remove(const Building& building);
  void Clear();
  Building At(int index) const;

  // The cell where the next building begins on one side, a BuildingAroundType, if buildings have
  // that size. -1 where the row or the grid ends.
  static int Beside(int index, int direction, engine::Vec2i size);

 private:
  OrderedMap<int, Building> buildings_;
};

}  // namespace client
