#pragma once
#include "client/world/map/toolkit/point_tree.h"

namespace client {

// Whatever can be found by its place on the ground.
class IQuadTreeBody : public Object {
 public:
  static constexpr engine::Color GizmosColor{0, 1, 1, 1};

  virtual engine::Vec2 Position() const = 0;
  virtual bool QuadTreeIgnore() const = 0;
  BOOST_DESCRIBE_CLASS(IQuadTreeBody, (Object), (), (), ())
};

using QuadTree = PointTree<IQuadTreeBody>;
using QuadTreePool = PointTreePool<IQuadTreeBody>;

}  // namespace client
