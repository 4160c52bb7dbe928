#pragma once
#include "client/core/module_manager.h"

namespace client {

// The fog of war over the world. There is none yet.
class BigworldFogManager : public ModuleManager<BigworldFogManager> {
 public:
  // The next frame draws the soft edge anew.
  void UpdateSoftMask();
  // Drops the idle animations.
  void CloseAllUnused();
  BOOST_DESCRIBE_CLASS(BigworldFogManager, (ModuleManager<BigworldFogManager>), (), (), ())

 private:
  bool beginCameraRendering_ = false;
};

}  // namespace client
