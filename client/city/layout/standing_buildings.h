#pragma once
#include "client/city/buildings/lcity_building.h"
#include "client/core/collections/ordered_map.h"

namespace client {

// Whether the ground below a building belongs to it. One that is lifted has none; those of a selected
// line keep theirs.
bool HasLand(const LCityBuilding& building);

// All buildings of a city that stand, in a row that is walked quickly: when its land is painted,
// each is compared with each.
class StandingBuildings {
 public:
  using Building = Ref<LCityBuilding>;

  explicit StandingBuildings(const OrderedMap<int64_t, Building>& buildings);

  // Buildings within three cells of a footprint, but for the one that stands there.
  std::vector<Building> Near(int index, engine::Vec2i size) const;

 private:
  struct Standing {
    engine::Box bounds;
    int index;
    Building building;
  };
  std::vector<Standing> all_;
};

}  // namespace client
