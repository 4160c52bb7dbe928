#include "client/core/threads/task_state.h"

#include "client/core/threads/task.h"

namespace client {

using TaskState = TaskManager::TaskState;

TaskState::TaskState(Ref<Task> task, engine::Routine routine) : task_(task), routine_(routine) {
  LUA_CONSTRUCTOR(TaskState, task, routine);
}

void TaskState::Start() {
  LUA_METHOD(Start);
  running = true;
  // A task that runs or pauses already goes on at its own pace.
  if (!isUnderWay_) engine::start(*TaskManager::singleton(), Run());
}

void TaskState::Pause() {
  LUA_METHOD(Pause);
  paused = true;
}

void TaskState::Unpause() {
  LUA_METHOD(Unpause);
  paused = false;
}

void TaskState::ChangeTask(engine::Routine routine) {
  LUA_METHOD(ChangeTask, routine);
  routine_ = std::move(routine);
}

void TaskState::Stop() {
  LUA_METHOD(Stop);
  stopped = true;
  running = false;
  engine::stop(std::exchange(routine_, none));
  engine::stop(steps_);
}

void TaskState::Stop(engine::Routine routine) {
  LUA_METHOD_N(2, Stop, routine);
  Stop();
  engine::stop(routine);
}

engine::Routine TaskState::Run() {
  LUA_ROUTINE(Run);
  // Keeps a running task alive, so that nobody else needs to hold it. However the task ends, it
  // lets go of what may hold it.
  struct Hold {
    ~Hold() {
      state.running = state.isUnderWay_ = false;
      engine::stop(std::exchange(state.routine_, none));
      state.Finished.clear();
      if (task) task->Finished.clear();
    }
    TaskState& state;
    Ref<Task> task;
  } hold{*this, task_.lock()};
  isUnderWay_ = true;
  steps_ = Steps();
  engine::start(*TaskManager::singleton(), steps_);
  if (!steps_.ended()) co_await steps_;
  const bool hasFailed = running && !stopped;
  if (!hasFailed) Finished(stopped);
}

engine::Routine TaskState::Steps() {
  LUA_ROUTINE(Steps);
  engine::Routine routine = routine_;
  while (running) {
    if (paused) {
      co_await engine::nextFrame();
    } else if (std::optional<engine::Wait> wait = routine.step()) {
      co_await *wait;
    } else {
      running = false;
    }
  }
}

}  // namespace client
