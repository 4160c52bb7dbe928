#pragma once
#include <optional>
#include <vector>

#include "client/city/buildings/lcity_building.h"

namespace client {

class CityBuildingBuilder;

// How far a city has grown out of its main building, and what takes part in it.
struct CityGrowth {
  using Building = Ref<LCityBuilding>;
  using Buildings = std::vector<Building>;

  static constexpr float gathered = 99;  // from here on the city is its main building alone

  void Forget(const Building& building);

  float process = -1;  // from 100, the main building, to 0, the whole city; -1 before the first
  // The nearest to the main building first. None once the layout has changed: what has gathered does so anew then.
  std::optional<Buildings> moving;
  Buildings decorations;  // only show at the end
  bool showsDecorations = false;
  bool showsWall = true;    // also one that is still to come
  bool hasNewWays = false;  // which its people learn when it has grown
};

// Of buildings that meet on their way only one shows, and always the main building. Those at the front of the
// list come first; what is being placed stays as it is.
struct Appearance {
  Ref<LCityBuilding> building;
  bool shows;
};
std::vector<Appearance> WhatFits(const CityBuildingBuilder& city,
                                 const std::vector<Ref<LCityBuilding>>& moving);

}  // namespace client
