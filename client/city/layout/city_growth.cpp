/*
 * Works out where buildings stand while a city shrinks towards its main building, and at which
 * step each one has to give way. The simulation counts up from step 1, asks SpotOf for the place
 * and size of each building that is left, and compares them as flat rectangles. Whoever loses is
 * missing from the next step's input, so the steps must be taken in rising order.
 */
#include "client/city/layout/city_growth.h"

#include <algorithm>
#include <utility>

#include "client/castles/guide_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/game_define.h"

namespace client {

using engine::Vec3;

namespace {

// A building that has made no room yet, and what it covers, seen from above.
struct Standing {
  explicit Standing(Stay* stay) : stay(stay) {}
  void Move(const Spot& spot) {
    // The extents are half sizes, hence the factor 2: an extent of 1.5 at scale 0.5 gives a side
    // of 1.5.
    Vec3 size = stay->building->BuildingBounds.extents * (2 * spot.scale);
    left = spot.corner.x, right = left + size.x;
    bottom = spot.corner.z, top = bottom + size.z;
  }
  bool Meets(const Standing& other) const {
    // Edges that merely touch count as meeting.
    return right >= other.left && left <= other.right && top >= other.bottom && bottom <= other.top;
  }

  Stay* stay;
  float left = 0, right = 0, bottom = 0, top = 0;
};

}  // namespace

void CityGrowth::Forget(const Building& building) {
  moving.reset();  // another building may have made room for the one that goes
  std::erase(decorations, building);
}

Spot SpotOf(const CityBuildingBuilder& city, const LCityBuilding& building, float process) {
  constexpr float grid = GameDefine::CITY_GRIDE_LENGTH;
  // At least 1, because the width is a divisor below.
  auto width = static_cast<float>(std::max(city.mainBuilding()->buildingSize.x, 1));
  bool isPlain = GuideManager::Instance()->IsNewGuideAnimation();
  float share = static_cast<float>(building.buildingSize.x) / width;
  return {city.LocalPositionRemap(process, building.buildingLocalPos, share),
          isPlain ? 1 : city.ScaleRemap(process, width) * grid / width};
}

std::vector<Stay> HowLongTheyStay(const CityBuildingBuilder& city,
                                  const CityGrowth::Buildings& moving) {
  std::vector<Stay> stays;
  for (const Ref<LCityBuilding>& building : moving) {
    bool isPlaced = building->buildingState() == BuildingState::Placing;
    // The main building takes part even while it is being placed, as the others yield to it.
    if (building->isMainBuilding || !isPlaced) stays.push_back({building});
  }
  auto yields = [&](const Stay& next, const Stay& other) {
    return !next.building->isMainBuilding &&
           (other.building->isMainBuilding ||
            city.CompareBuildingPriority(next.building, other.building));
  };
  std::vector<Standing> there;
  // These pointers into stays hold only as long as nothing is added to it from here on.
  for (Stay& stay : stays) there.emplace_back(&stay);
  for (float process = 1; process <= CityGrowth::gathered; ++process) {
    std::vector<Standing> before = std::exchange(there, {});
    for (Standing& next : before) {
      next.Move(SpotOf(city, *next.stay->building, process));
      bool goes = false;
      // Once next has to go it removes nobody else, but whoever it displaced earlier in this pass
      // stays out.
      std::erase_if(there, [&](const Standing& other) {
        if (goes || !next.Meets(other)) return false;
        goes = yields(*next.stay, *other.stay);
        return !goes;
      });
      if (!goes) there.push_back(next);
    }
    // Only survivors advance: a building that goes at step 40 keeps 39, and one that goes at step
    // 1 keeps 0.
    for (const Standing& one : there) one.stay->until = process;
  }
  return stays;
}

}  // namespace client
