#pragma once
#include <optional>
#include <vector>

#include "client/city/buildings/lcity_building.h"

namespace client {

class CityBuildingBuilder;

// How far a city gathers until one of its buildings goes.
struct Stay {
  Ref<LCityBuilding> building;
  float until = 0;
};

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
  std::vector<Stay> stays;  // how long the moving buildings show, once somebody has asked
  Buildings decorations;    // buildings that only show when the city has grown
  bool showsDecorations = false;
  bool showsWall = true;    // whether the wall shows, also one that is still to come
  bool hasNewWays = false;  // the city's people learn new ways when it has grown
};

// Where a building stands, and how large, when its city has gathered that far.
struct Spot {
  engine::Vec3 corner;
  float scale;
};
Spot SpotOf(const CityBuildingBuilder& city, const LCityBuilding& building, float process);

// Tells how long each building shows while a city gathers. Of buildings that would overlap only one
// stays, and always the main one; a building that has made room stays away, so it goes only once,
// however fast the camera is. Those at the front of the list are asked first. What is being placed
// is in nobody's way, and isn't in the answer.
std::vector<Stay> HowLongTheyStay(const CityBuildingBuilder& city,
                                  const CityGrowth::Buildings& moving);

}  // namespace client
