#pragma once
#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client {

// The fog of war over the world. There is none yet.
class BigworldFogManager : public ModuleManager<BigworldFogManager> {
 public:
  // When the world's settings are there.
  virtual void Init();
  // The next frame draws the soft edge anew.
  void UpdateSoftMask();
  bool CheckOccFogAtWorldPos(engine::Vec2 pos) const;
  // Drops the idle animations.
  void CloseAllUnused();

  // The part of the world that the latest change touched, and whether it lifted the fog.
  DelegateList<void(engine::Rect, bool)> OnFogChange;
  BOOST_DESCRIBE_CLASS(BigworldFogManager, (ModuleManager<BigworldFogManager>), (OnFogChange), (),
                       ())

 private:
  bool beginCameraRendering_ = false;
};

}  // namespace client
