#pragma once
#include <boost/describe/class.hpp>

#include "engine/math/math.h"

namespace client {

// Whoever aims at something, and must know when that target is lost.
class ITargetDisAble {
 public:
  virtual ~ITargetDisAble() = default;
  virtual void TargetDisAble() = 0;
};
// Whoever aims at something, and must know where that target moves.
class ITargetPosChange {
 public:
  virtual ~ITargetPosChange() = default;
  virtual void TargetPosChange(engine::Vec3 pos) = 0;
};
BOOST_DESCRIBE_STRUCT(ITargetDisAble, (), ())
BOOST_DESCRIBE_STRUCT(ITargetPosChange, (), ())

}  // namespace client
