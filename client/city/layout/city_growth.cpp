#include "client/city/layout/city_growth.h"

#include "client/city/layout/city_building_builder.h"

namespace client {

using engine::Vec3;

namespace {

// A moving building, seen from above.
struct Moving {
  explicit Moving(const LCityBuilding& building)
      : modelId(building.modelId), isMain(building.isMainBuilding) {
    Vec3 corner = building.GetMoveCurPosition();
    Vec3 size = building.BuildingBounds.extents * (2 * building.GetCurScale());
    left = corner.x, right = corner.x + size.x;
    bottom = corner.z, top = corner.z + size.z;
  }
  bool meets(const Moving& other) const {
    return right >= other.left && left <= other.right && top >= other.bottom && bottom <= other.top;
  }

  float left, right, bottom, top;
  int modelId;
  bool isMain;
};

}  // namespace

void CityGrowth::Forget(const Building& building) {
  moving.reset();  // another building may have made room for the one that goes
  std::erase(decorations, building);
}

std::vector<Appearance> WhatFits(const CityBuildingBuilder& city,
                                 const std::vector<Ref<LCityBuilding>>& moving) {
  std::vector<Appearance> all;
  std::vector<Moving> places;
  all.reserve(moving.size());
  places.reserve(moving.size());
  for (const Ref<LCityBuilding>& building : moving) {
    bool isAsked = building->isMainBuilding || building->buildingState() != BuildingState::Placing;
    if (!isAsked) continue;
    all.push_back({building, true});
    places.emplace_back(*building);
  }
  std::vector<size_t> shown;
  for (size_t next = 0; next < all.size(); ++next) {
    for (size_t other : shown) {
      if (!places[next].meets(places[other])) continue;
      bool yields = !places[next].isMain &&
                    (places[other].isMain ||
                     city.CompareBuildingPriority(all[next].building, all[other].building));
      all[yields ? next : other].shows = false;
      if (yields) break;
    }
    std::erase_if(shown, [&](size_t other) { return !all[other].shows; });
    if (all[next].shows) shown.push_back(next);
  }
  return all;
}

}  // namespace client
