#pragma once
#include "client/core/module_manager.h"

namespace client {

// Draws the world's ground from baked pages. There are none yet.
class MapVTTerrainManager : public ModuleManager<MapVTTerrainManager> {
 public:
  // The one plain ground below everything.
  void SetWholeWorldTerrainVisible(bool visible);
  BOOST_DESCRIBE_CLASS(MapVTTerrainManager, (ModuleManager<MapVTTerrainManager>), (), (), ())
};

}  // namespace client
