#pragma once
#include "client/world/map/map_tree_actor.h"

namespace client {

// An animal, which the rules lead about.
class MapAnimTreeActor : public MapTreeActor {
 public:
  void SetSpwanPosition(engine::Vec3 pos);
  BOOST_DESCRIBE_CLASS(MapAnimTreeActor, (MapTreeActor), (), (), ())

 private:
  engine::Vec3 spwanPos_;
};

}  // namespace client
