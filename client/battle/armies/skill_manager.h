#pragma once
#include "client/core/module_manager.h"

namespace client {

// The skills that armies and castles use on the world map. None is shown yet.
class SkillManager : public ModuleManager<SkillManager> {
 public:
  BOOST_DESCRIBE_CLASS(SkillManager, (ModuleManager<SkillManager>), (), (), ())
};

}  // namespace client
