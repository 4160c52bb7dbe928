#pragma once
#include "client/core/module_manager.h"

namespace client {

enum class ArmEffectType {
  Common,
  MoveEffect,
  EnmyEffect,
  LineEffect,
  ArmLodObj,
  ArmPreObj,
  NotFollowPos
};
BOOST_DESCRIBE_ENUM(ArmEffectType, Common, MoveEffect, EnmyEffect, LineEffect, ArmLodObj, ArmPreObj,
                    NotFollowPos)

// The effects that go with armies, such as their dust. There are none yet.
class ArmEffectManager : public ModuleManager<ArmEffectManager> {
 public:
  // Only an army that shows has effects, one of each path.
  void ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path, float scale,
                     const Args& parms);
  BOOST_DESCRIBE_CLASS(ArmEffectManager, (ModuleManager<ArmEffectManager>), (), (), ())
};

}  // namespace client
