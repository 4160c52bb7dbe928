#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Stands in scenes for a block of the world map. It does nothing until the rules replace `LoadMap`.
class MapLoader : public engine::Component {
 public:
  void LoadMap();

  int MapId = 0;
  BOOST_DESCRIBE_CLASS(MapLoader, (engine::Component), (MapId), (), ())
};

}  // namespace client
