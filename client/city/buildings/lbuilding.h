#pragma once
#include "client/scene/lactor.h"

namespace client {

// What the player can tap in a city: a building, or a gate or tower of its wall.
class LBuilding : public LActor {
 public:
  virtual bool IsStaticBuilding() const;  // whether the building never moves
  virtual engine::Vec3 GetCenterWorldPosition() const;
  virtual engine::Vec3 GetDragCenterWorldPosition() const;

  int64_t uniqueId = 0;
  int confId = 0;
  int64_t cityUid = 0;
  int buildType = 0;
  BOOST_DESCRIBE_CLASS(LBuilding, (LActor), (uniqueId, confId, cityUid, buildType), (), ())
};

}  // namespace client
