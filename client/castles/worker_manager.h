#pragma once
#include "client/core/module_manager.h"

namespace client {

// The people who walk about in cities. There are none yet.
class WorkerManager : public ModuleManager<WorkerManager> {
 public:
  BOOST_DESCRIBE_CLASS(WorkerManager, (ModuleManager<WorkerManager>), (), (), ())
};

}  // namespace client
