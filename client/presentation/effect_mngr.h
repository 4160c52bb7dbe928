#pragma once
#include "client/core/module_manager.h"

namespace client {

// Shows the effects of attacks and of the world. There are none yet.
class EffectMngr : public ModuleManager<EffectMngr> {
 public:
  // Drops the idle effects of all pools.
  void CloseAllUnusedEffects();
  BOOST_DESCRIBE_CLASS(EffectMngr, (ModuleManager<EffectMngr>), (), (), ())
};

}  // namespace client
