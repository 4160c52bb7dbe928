#pragma once
#include "client/core/threads/task_state.h"

namespace client {

// A routine that runs across frames and can be paused, stopped and heard when it ends. Made by
// TaskManager::CreateTask, and never used again.
class Task : public Object {
 public:
  using FinishedHandler = Delegate<void(bool)>;

  explicit Task(engine::Routine routine);

  // Starts the task. The handler takes the place of all earlier ones.
  void StartTask(FinishedHandler handler, bool autoStart);
  void Start();
  void Pause();
  void Unpause();
  void Stop();
  void Stop(engine::Routine routine);
  bool Running() const;
  bool Paused() const;

  void TaskStateFinished(bool stopped);

  // Called when the routine ends, with true when it was stopped.
  DelegateList<void(bool)> Finished;
  Ref<TaskManager::TaskState> taskState;
  BOOST_DESCRIBE_CLASS(Task, (Object), (Finished, taskState), (), ())
};

}  // namespace client
