#pragma once
#include "client/core/module_manager.h"

namespace client {

// The effects that go with armies, such as their dust. There are none yet.
class ArmEffectManager : public ModuleManager<ArmEffectManager> {
 public:
  BOOST_DESCRIBE_CLASS(ArmEffectManager, (ModuleManager<ArmEffectManager>), (), (), ())
};

}  // namespace client
