#pragma once
#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client {

class RArm;

// The armies on the world map. There are none yet.
class ArmManager : public ModuleManager<ArmManager> {
 public:
  Ref<RArm> GetRArmy(int64_t uid) const;      // what shows it
  engine::Vec3 GetArmPos(int64_t uid) const;  // zero without an army
  // Whether battles are heard.
  bool IsShowAudio() const;

  bool isWorldStage = true;  // otherwise the player builds
  BOOST_DESCRIBE_CLASS(ArmManager, (ModuleManager<ArmManager>), (isWorldStage), (), ())
};

}  // namespace client
