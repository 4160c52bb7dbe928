#pragma once
#include <memory>

#include "client/core/module_manager.h"
#include "client/core/threads/parallal/fixed_task.h"

namespace client {

// A fixed set of worker threads for batch work that must not hold up the frame. What a worker has
// finished is called back on the main thread, in Tick.
class ThreadTaskMaster : public ModuleManager<ThreadTaskMaster> {
 public:
  // Workers, fixed when the class is first used.
  static int SLAVE_COUNT();

  static inline bool isUSE_SLAVE = false;  // for developers: armies leave their soldiers alone

  ThreadTaskMaster();
  ~ThreadTaskMaster() override;

  void Start() override;
  // Any thread. The job gets the number.
  void AddTask(SlaveFunc taskFunc, FinishFunc cb, float arg1);
  void Tick(float deltaTime) override;
  // The workers leave after their present job; what still waits is not run.
  void End() override;
  void Dispose() override;
  BOOST_DESCRIBE_CLASS(ThreadTaskMaster, (ModuleManager<ThreadTaskMaster>), (isUSE_SLAVE), (), ())

 private:
  // Workers share it: it outlives the module when one of them is still busy.
  struct Queues;

  std::shared_ptr<Queues> queues_;
};

}  // namespace client
