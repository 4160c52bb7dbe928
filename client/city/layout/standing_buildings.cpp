/*
 * Copies the bounds and indices of the standing buildings into one vector, so that Near can walk
 * them without asking each building again. The copy is a snapshot: after a building has moved, a
 * new one has to be made.
 */
#include "client/city/layout/standing_buildings.h"

#include <cmath>

#include "client/city/layout/city_cells.h"
#include "client/core/game_utility/game_utility.h"

namespace client {

bool HasLand(const LCityBuilding& building) {
  return building.buildingState() != BuildingState::Placing || building.multiSelected;
}

StandingBuildings::StandingBuildings(const OrderedMap<int64_t, Building>& buildings) {
  all_.reserve(buildings.size());
  for (const auto& [uid, building] : buildings) {
    if (!HasLand(*building)) continue;
    all_.push_back({building->BuildingBounds, building->buildingIndex(), building});
  }
}

std::vector<StandingBuildings::Building> StandingBuildings::Near(int index,
                                                                 engine::Vec2i size) const {
  const engine::Box around = FootprintBox(index, size, 3);
  std::vector<Building> near;
  for (const Standing& one : all_) {
    // Comparing the distance along x alone rejects a building before the full test of both boxes.
    if (std::abs(one.bounds.center.x - around.center.x) > one.bounds.extents.x + around.extents.x) {
      continue;  // most buildings are far away
    }
    // The building on the footprint itself is known by its index, as its bounds would always meet
    // the box.
    if (one.index == index || !GameUtility::IsBoundsIntersect(one.bounds, around)) continue;
    near.push_back(one.building);
  }
  return near;
}

}  // namespace client
