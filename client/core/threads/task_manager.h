#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/scene/component.h"

namespace client {

class Task;

// Runs the tasks. When it is destroyed all tasks end at once, and no finished handler is called.
class TaskManager : public engine::Component {
 public:
  class TaskState;

  // Runs a routine to its first wait and answers its task.
  static Ref<Task> CreateTask(engine::Routine routine, Delegate<void(bool)> handler);
  static void RecyleTask(Ref<Task> task);

  // The task manager in the scene, or none.
  static Ref<TaskManager> singleton();

  TaskManager();

  // Waits that all routines share.
  static inline const engine::Wait EndFrame = engine::endOfFrame();
  static inline const engine::Wait WaitOneSecond = engine::seconds(1);
  BOOST_DESCRIBE_CLASS(TaskManager, (engine::Component), (EndFrame, WaitOneSecond), (), ())

 private:
  static inline Weak<TaskManager> singleton_;
};

}  // namespace client
