#pragma once
#include "engine/base/record.h"
#include "engine/math/math.h"

namespace client {

// One object of the world map, as the map's assets store it.
struct ActorData {
  int MapActorIdx = 0;  // its kind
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
