#pragma once
#include "client/core/module_manager.h"

namespace client {

// The characters of the tutorial. There are none yet.
class GuideRoleManager : public ModuleManager<GuideRoleManager> {
 public:
  BOOST_DESCRIBE_CLASS(GuideRoleManager, (ModuleManager<GuideRoleManager>), (), (), ())
};

}  // namespace client
