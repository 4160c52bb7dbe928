/*
 * Creates tasks and, when there is none yet, the kept component on which their routines run.
 */
#include "client/core/threads/task_manager.h"

#include "client/core/slips.h"
#include "client/core/threads/task.h"
#include "engine/scene/scene.h"

namespace client {

Ref<Task> TaskManager::CreateTask(engine::Routine routine, Delegate<void(bool)> handler) {
  LUA_STATIC(TaskManager, CreateTask, routine, handler);
  if (!routine) TellSlip("A task of nothing does nothing");
  // The manager must exist before StartTask, since the state starts its routine on it. The
  // reference is weak, so a destroyed manager is replaced here.
  if (!singleton_) {
    singleton_ = engine::createKept("TaskManager")->add<TaskManager>();
  }
  auto task = New<Task>(std::move(routine));
  task->StartTask(std::move(handler), true);
  return task;
}

void TaskManager::RecyleTask(Ref<Task> task) {
  LUA_STATIC(TaskManager, RecyleTask, task);
  // Nothing is kept for another use: the task is just stopped.
  task->Stop();
}

Ref<TaskManager> TaskManager::singleton() {
  LUA_STATIC_GET(TaskManager, singleton);
  return singleton_.lock();
}

TaskManager::TaskManager() { LUA_CONSTRUCTOR(TaskManager); }

}  // namespace client
