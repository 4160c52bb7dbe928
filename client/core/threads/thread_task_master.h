#pragma once
#include <memory>

#include "client/core/module_manager.h"
#include "client/core/threads/locked.h"
#include "client/core/threads/parallal/fixed_task.h"

namespace client {

// Batch work that must not hold up the frame, on so many workers of the pool at a time. What a worker has
// finished is called back on the main thread, in Tick.
class ThreadTaskMaster : public ModuleManager<ThreadTaskMaster> {
 public:
  // At a time, fixed when the class is first used.
  static int SLAVE_COUNT();

  static inline bool isUSE_SLAVE = false;  // for developers: armies leave their soldiers alone

  ThreadTaskMaster();
  ~ThreadTaskMaster() override;

  void Start() override;
  // Any thread. The job gets the number.
  void AddTask(SlaveFunc taskFunc, FinishFunc cb, float arg1);
  void Tick(float deltaTime) override;
  // The workers leave after their present job; what still waits is not run.
  void OnDestroy() override;
  BOOST_DESCRIBE_CLASS(ThreadTaskMaster, (ModuleManager<ThreadTaskMaster>), (isUSE_SLAVE), (), ())

 private:
  struct Queues;

  // Workers share them: they outlive the module when one of them is still busy.
  std::shared_ptr<Locked<Queues>> queues_;
};

}  // namespace client
