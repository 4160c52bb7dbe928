#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client {

class RArm;

// The armies on the world map. Nobody makes any yet.
class ArmManager : public ModuleManager<ArmManager> {
 public:
  Ref<RArm> GetRArmy(int64_t uid) const;      // what shows it
  engine::Vec3 GetArmPos(int64_t uid) const;  // zero without an army
  // Whether battles are heard.
  bool IsShowAudio() const;

  bool isWorldStage = true;                   // otherwise the player builds
  int defautArmLayer = 0;                     // on which armies are drawn
  OrderedMap<int64_t, Ref<RArm>> _aliveRArm;  // what shows them, by uid
  BOOST_DESCRIBE_CLASS(ArmManager, (ModuleManager<ArmManager>),
                       (isWorldStage, defautArmLayer, _aliveRArm), (), ())
};

}  // namespace client
