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

  // From this value of process on, only the main building shows.
  static constexpr float gathered = 99;

  void Forget(const Building& building);

  float process = -1;  // how far the city has gathered; 100: wholly, 0: not at all, -1: unknown
  // Buildings that move while the city grows, the nearest to the main one first. None once the
  // layout has changed: what has gathered does so anew then.
  std::optional<Buildings> moving;
  Buildings decorations;  // buildings that only show when the city has grown
  bool showsDecorations = false;
  bool showsWall = true;    // whether the wall shows, also one that is still to come
  bool hasNewWays = false;  // the city's people learn new ways when it has grown
};

// Tells which buildings show while the city grows: of those that meet only one does, and the main
// building always. Those at the front of the list come first; what is being placed stays as it is.
struct Appearance {
  Ref<LCityBuilding> building;
  bool shows;
};
std::vector<Appearance> WhatFits(const CityBuildingBuilder& city,
                                 const std::vector<Ref<LCityBuilding>>& moving);

}  // namespace client
