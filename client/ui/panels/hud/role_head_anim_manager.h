#pragma once
#include "client/core/module_manager.h"

namespace client {

// The head icons of fighting armies. There are none yet.
class RoleHeadAnimManager : public ModuleManager<RoleHeadAnimManager> {
 public:
  BOOST_DESCRIBE_CLASS(RoleHeadAnimManager, (ModuleManager<RoleHeadAnimManager>), (), (), ())
};

}  // namespace client
