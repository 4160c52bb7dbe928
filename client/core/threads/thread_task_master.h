#pragma once
#include <memory>

#include "client/core/module_manager.h"
#include "client/core/threads/locked.h"
#include "client/core/threads/parallal/fixed_task.h"

namespace client {

// Does batch work that must not hold up the frame, on a few workers of the pool. The callback of
// finished work runs on the main thread, in `Tick`.
class ThreadTaskMaster : public ModuleManager<ThreadTaskMaster> {
 public:
  // How many workers run at a time. The number is fixed when the class is first used.
  static int SLAVE_COUNT();

  // For developers: true lets armies leave their soldiers alone.
  static inline bool isUSE_SLAVE = false;

  ThreadTaskMaster();
  ~ThreadTaskMaster() override;

  void Start() override;
  // Adds a job, which gets the number `arg1`. Any thread may call this.
  void AddTask(SlaveFunc taskFunc, FinishFunc cb, float arg1);
  void Tick(float deltaTime) override;
  // The workers leave after their present job. Jobs that still wait aren't run.
  void OnDestroy() override;
  BOOST_DESCRIBE_CLASS(ThreadTaskMaster, (ModuleManager<ThreadTaskMaster>), (isUSE_SLAVE), (), ())

 private:
  struct Queues;

  // Shared with the workers: a busy one may outlive the module.
  std::shared_ptr<Locked<Queues>> queues_;
};

}  // namespace client
