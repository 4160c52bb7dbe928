/*
 * Extends the tappable wall part by the index of a tower, which is set along with the other data
 * and sent with each tap.
 */
#pragma once
#include "client/city/wall/static_city_building.h"

namespace client {

// A tower of the player's wall.
class DowerIndexBuilding : public staticCityBuilding {
 public:
  void InitWithData(const Ref<engine::SceneObject>& collider, int64_t uniquied, int64_t CityUid,
                    int confid, int index);
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;

  int dowerIndex = 0;
  BOOST_DESCRIBE_CLASS(DowerIndexBuilding, (staticCityBuilding), (dowerIndex), (), ())
};

}  // namespace client
