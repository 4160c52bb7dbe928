#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// An empty place of the map that came into view or left it, as Lua hears of it.
class EmptyEventParam : public Object {
 public:
  std::string UserData;
  engine::Vec3 Position;
  int RepeatCount = 0;
  BOOST_DESCRIBE_CLASS(EmptyEventParam, (Object), (UserData, Position, RepeatCount), (), ())
};

}  // namespace client
