#pragma once
#include "client/core/module_manager.h"
#include "engine/frame/routine.h"
#include "engine/math/math.h"

namespace client {

// How cities look, by the camera's height: up to `LeMaxExpandCity` the camera is in them, from
// `LeReplaceModel` on each is one model.
enum class LodChangeStates {
  None = 1,
  LeMinExpandCity = 2,
  LeMaxExpandCity = 3,
  LeReplaceModel = 4,
  LeScaleReplaceModel = 5,
  LeMax = 6
};
BOOST_DESCRIBE_ENUM(LodChangeStates, None, LeMinExpandCity, LeMaxExpandCity, LeReplaceModel,
                    LeScaleReplaceModel, LeMax)

class LCastle;
class RCastle;

// The castles on the world map. There are none yet: the rules set what it keeps for the cities.
class CastleManager : public ModuleManager<CastleManager> {
 public:
  // The squared distance from the ground under the screen's centre to the nearest city of a player, or
  // -1 when none is in view.
  float MinsqrDistanceInViewPort() const;
  bool IsCastleInViewPort(int64_t uid) const;
  // Switches the night lights of all cities.
  engine::Routine BanCastleLight(bool banLight);
  int GetCastleCityState() const;  // one of LodChangeStates
  Ref<LCastle> GetLCastle(int64_t uid) const;
  Ref<RCastle> GetRCastle(int64_t uid) const;         // what shows it
  engine::Vec3 GetCastleWorldPos(int64_t uid) const;  // zero without a castle
  void SetBuildingHit(int64_t uid);                   // its main building flashes

  bool bBanBuildingLight = false;  // they are off
  int citylodStates = static_cast<int>(LodChangeStates::LeMax);
  float cityExpandProcess = 100;  // 0: cities show whole, 100: as one building
  BOOST_DESCRIBE_CLASS(CastleManager, (ModuleManager<CastleManager>),
                       (bBanBuildingLight, citylodStates, cityExpandProcess), (), ())
};

}  // namespace client
