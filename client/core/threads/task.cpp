/*
 * Steers one routine through its TaskState, which does the running, and passes the end on: the
 * state tells TaskStateFinished, which calls the task's own handlers and then has TaskManager stop
 * the task.
 */
#include "client/core/threads/task.h"

namespace client {

Task::Task(engine::Routine routine)
    : taskState(New<TaskManager::TaskState>(Ref<Task>(this), routine)) {
  LUA_CONSTRUCTOR(Task, routine);
}

void Task::StartTask(FinishedHandler handler, bool autoStart) {
  LUA_METHOD(StartTask, handler, autoStart);
  Finished.clear();
  // The handler goes in before the start, because a routine without a wait can already end inside
  // Start.
  Finished.add(std::move(handler));
  if (autoStart) Start();
}

void Task::Start() {
  LUA_METHOD(Start);
  Delegate<void(bool)> end(this, &Task::TaskStateFinished);
  taskState->Finished.remove(end);  // the end is told once, however often the task was started
  taskState->Finished.add(end);
  taskState->Start();
}

void Task::Pause() {
  LUA_METHOD(Pause);
  taskState->Pause();
}

void Task::Unpause() {
  LUA_METHOD(Unpause);
  taskState->Unpause();
}

void Task::Stop() {
  LUA_METHOD(Stop);
  taskState->Stop();
}

void Task::Stop(engine::Routine routine) {
  LUA_METHOD_N(2, Stop, routine);
  // Stops the task's own routine as well as the given one.
  taskState->Stop(std::move(routine));
}

bool Task::Running() const { LUA_GET(Running, taskState->running); }
bool Task::Paused() const { LUA_GET(Paused, taskState->paused); }

void Task::TaskStateFinished(bool stopped) {
  LUA_METHOD(TaskStateFinished, stopped);
  Finished(stopped);
  TaskManager::RecyleTask(Ref<Task>(this));
}

}  // namespace client
