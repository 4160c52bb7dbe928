#pragma once
#include "client/core/object.h"

namespace client {

// Base of the pools of scene objects.
class PoolBase : public Object {
 public:
  // Multiplies the number of idle elements that each pool keeps; 0 and less on small devices.
  static inline int capacity_factor = 1;
  BOOST_DESCRIBE_CLASS(PoolBase, (Object), (capacity_factor), (), ())
};

}  // namespace client
