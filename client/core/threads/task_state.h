#pragma once
#include "client/core/threads/task_manager.h"

namespace client {

// Drives the routine of one task.
class TaskManager::TaskState : public Object {
 public:
  TaskState(Ref<Task> task, engine::Routine routine);

  void Start();
  void Pause();
  void Unpause();
  void ChangeTask(engine::Routine routine);
  // Stops the task. Its handlers hear of that in the next frame, whatever the routine waits for.
  void Stop();
  void Stop(engine::Routine routine);

  // Called when the routine ends, with true when it was stopped.
  DelegateList<void(bool)> Finished;
  bool running = false;
  bool paused = false;
  bool stopped = false;
  BOOST_DESCRIBE_CLASS(TaskState, (Object), (Finished, running, paused, stopped), (), ())

 private:
  engine::Routine Run();
  engine::Routine Steps();

  Weak<Task> task_;
  engine::Routine routine_;
  engine::Routine steps_;    // the routine's own steps, with its waits
  bool isUnderWay_ = false;  // the task has started, and its end wasn't told yet
};

}  // namespace client
