#include "client/city/layout/city_growth.h"

#include <unordered_map>

#include "client/city/buildings/building_manager.h"

namespace client {

using engine::Vec3;

namespace {

// Lower numbers are more important.
struct Rank {
  explicit Rank(const ModelConfInfo& model)
      : hasModel(!model.skin.empty()), priority(model.priority) {}
  bool yieldsTo(const Rank& other) const {
    return hasModel && other.hasModel && other.priority < priority;
  }

  bool hasModel;
  int priority;
};

Rank RankOf(int modelId) { return Rank(BuildingManager::Instance()->GetModelConf(modelId)); }

// Asks once for each model: hundreds of buildings share a few.
class Ranks {
 public:
  const Rank& of(int modelId) {
    auto known = ranks_.find(modelId);
    if (known != ranks_.end()) return known->second;
    return ranks_.emplace(modelId, RankOf(modelId)).first->second;
  }

 private:
  std::unordered_map<int, Rank> ranks_;
};

// A building on its way, from above.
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
  if (moving) std::erase(*moving, building);
  std::erase(decorations, building);
  isOld = true;  // another one may have made room for it
}

bool YieldsTo(const LCityBuilding& building, const LCityBuilding& other) {
  return RankOf(building.modelId).yieldsTo(RankOf(other.modelId));
}

std::vector<Appearance> WhatFits(const std::vector<Ref<LCityBuilding>>& moving) {
  std::vector<Appearance> all;
  std::vector<Moving> places;
  for (const Ref<LCityBuilding>& building : moving) {
    bool isAsked = building->isMainBuilding || building->buildingState() != BuildingState::Placing;
    if (!isAsked) continue;
    all.push_back({building, true});
    places.emplace_back(*building);
  }
  Ranks ranks;
  std::vector<size_t> shown;
  for (size_t next = 0; next < all.size(); ++next) {
    for (size_t other : shown) {
      if (!places[next].meets(places[other])) continue;
      bool yields = !places[next].isMain &&
                    (places[other].isMain ||
                     ranks.of(places[next].modelId).yieldsTo(ranks.of(places[other].modelId)));
      all[yields ? next : other].shows = false;
      if (yields) break;
    }
    std::erase_if(shown, [&](size_t other) { return !all[other].shows; });
    if (all[next].shows) shown.push_back(next);
  }
  return all;
}

}  // namespace client
