#pragma once
#include <string>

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

// The effects that go with armies, such as their dust. Nothing shows yet.
class ArmEffectManager : public ModuleManager<ArmEffectManager> {
 public:
  // Only an army that shows has effects, one of each path.
  void ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path, float scale,
                     const Args& parms);
  void Reveive(int64_t uid, const std::string& path, bool isIm);  // it ends, or is gone at once
  void ReveiveAll(int64_t uid);
  // The mark over a fight, by the kind of soldier.
  void ShowArmFightEffect(int type, int64_t armId, ArmEffectType effectType, float scale);
  void HideArmFightEffect(int type, int64_t armId);

  std::string armMovePath = "Models/Prefabs/gfx_common_dust";
  BOOST_DESCRIBE_CLASS(ArmEffectManager, (ModuleManager<ArmEffectManager>), (armMovePath), (), ())
};

}  // namespace client
