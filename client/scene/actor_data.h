#pragma once
#include "engine/base/record.h"
#include "engine/math/math.h"

namespace client {

// One object of the world map, as the map's assets store it.
struct ActorData {
  // The ground that the object covers, as far as anybody asks: without bounds it is
  // hardly more than a point.
  engine::Rect Ground() const {
    return IsUseBounds ? ActorBounds : engine::Rect{Position.x, Position.z, 0.1f, 0.1f};
  }

  int MapActorIdx = 0;  // the object's kind
  engine::Vec3 Position, Scale;
  engine::Quat Rotation;
  engine::Rect ActorBounds;
  bool IsUseBounds = false;
  bool IsEmpty = false;
  std::string UserData;
};
BOOST_DESCRIBE_STRUCT(ActorData, (),
                      (MapActorIdx, Position, Scale, Rotation, ActorBounds, IsUseBounds, IsEmpty,
                       UserData))

}  // namespace client
