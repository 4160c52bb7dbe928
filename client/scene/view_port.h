#pragma once
#include <boost/describe.hpp>

#include "engine/math/math.h"

namespace client {

// The ground rectangle that a scene camera sees, in world x and z. A value: every holder owns a
// copy.
struct ViewPort {
  engine::Vec2 Center, Size;
};
BOOST_DESCRIBE_STRUCT(ViewPort, (), (Center, Size))

}  // namespace client
