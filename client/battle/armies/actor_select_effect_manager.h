#pragma once
#include "client/core/module_manager.h"

namespace client {

// Marks what the player selects or aims at on the world map. Nothing is marked yet.
class ActorSelectEffectManager : public ModuleManager<ActorSelectEffectManager> {
 public:
  void HideByUID(int64_t uid);
  void CloseArmSlelectEffect(int64_t armId);
  BOOST_DESCRIBE_CLASS(ActorSelectEffectManager, (ModuleManager<ActorSelectEffectManager>), (), (),
                       ())
};

}  // namespace client
