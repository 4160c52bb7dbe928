#pragma once
#include "client/core/module_manager.h"

namespace client {

// Owns what stands on the world map and never moves. Nothing does yet.
class MapTreeManager : public ModuleManager<MapTreeManager> {
 public:
  // Drops the idle objects of all pools.
  void CloseAllUnused();
  BOOST_DESCRIBE_CLASS(MapTreeManager, (ModuleManager<MapTreeManager>), (), (), ())
};

}  // namespace client
