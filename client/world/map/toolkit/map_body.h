#pragma once
#include "client/world/map/blocks/lmap.h"
#include "client/world/map/toolkit/quad_tree.h"

namespace client {

// A block of the map as a body of a quad tree.
class MapBody : public IQuadTreeBody {
 public:
  engine::Vec2 Position() const override;  // the last known place when the block is gone
  bool QuadTreeIgnore() const override;

  Ref<LMap> LogicMap;
  BOOST_DESCRIBE_CLASS(MapBody, (IQuadTreeBody), (LogicMap), (), ())

 private:
  mutable engine::Vec2 position_;
};

}  // namespace client
