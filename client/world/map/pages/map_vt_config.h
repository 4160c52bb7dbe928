#pragma once
#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client {

// The levels of the world's baked ground. There are none yet.
class MapVTConfig : public engine::Record {
 public:
  void Init();  // once it is loaded
  BOOST_DESCRIBE_CLASS(MapVTConfig, (engine::Record), (), (), ())
};

}  // namespace client
