#pragma once
#include "client/core/module_manager.h"
#include "engine/frame/routine.h"

namespace client {

// The castles on the world map. There are none yet.
class CastleManager : public ModuleManager<CastleManager> {
 public:
  // The squared distance from the ground under the screen's centre to the nearest city of a player, or
  // -1 when none is in view.
  float MinsqrDistanceInViewPort() const;
  // Switches the night lights of all cities.
  engine::Routine BanCastleLight(bool banLight);

  bool bBanBuildingLight = false;  // they are off
  BOOST_DESCRIBE_CLASS(CastleManager, (ModuleManager<CastleManager>), (bBanBuildingLight), (), ())
};

}  // namespace client
