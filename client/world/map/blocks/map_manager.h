#pragma once
#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client {

// The blocks of the world map around the camera. There are none yet.
class MapManager : public ModuleManager<MapManager> {
 public:
  // Whether the tile under this point of the world is blocked.
  bool IsPosInBlock(engine::Vec2 worldPos) const;
  BOOST_DESCRIBE_CLASS(MapManager, (ModuleManager<MapManager>), (), (), ())
};

}  // namespace client
