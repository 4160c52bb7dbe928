/*
 * Runs queued jobs on a bounded number of pool workers and brings their callbacks back to the
 * thread that ticks. AddTask puts a job in `waiting` and CallWorkers starts workers, which take
 * jobs through Next until it has none to give. An executed job moves to `done`, which Tick empties
 * to call OnFinish. Before Start, jobs only gather, because Next hands out nothing while
 * `isActive` is false.
 */
#include "client/core/threads/thread_task_master.h"

#include <algorithm>
#include <deque>

#include "client/core/manager_bodies.h"
#include "engine/base/log.h"
#include "engine/base/pool.h"
#include "engine/device/device.h"

namespace client {

using Parallal::FixedTask;

struct ThreadTaskMaster::Queues {
  std::deque<Ref<FixedTask>> waiting, done;
  int workers = 0;  // workers of the pool that run now
  bool isActive = false;

  // The next job for a worker. None when the worker may leave.
  Ref<FixedTask> Next() {
    if (!isActive || waiting.empty()) {
      // The count falls in the same access that found no job. A job added right afterwards
      // therefore sees the free place and gets a new worker.
      --workers;
      return none;
    }
    Ref<FixedTask> first = std::move(waiting.front());
    waiting.pop_front();
    return first;
  }
  static void CallWorkers(const std::shared_ptr<Locked<Queues>>& queues) {
    auto now = queues->Use();
    // Starts at most one worker per waiting job: with 3 waiting, 2 running and a limit of 4, two
    // more start.
    for (size_t i = 0; i < now->waiting.size() && now->workers < SLAVE_COUNT(); ++i) {
      ++now->workers;
      engine::runOnPool([queues] {
        while (Ref<FixedTask> task = queues->Use()->Next()) {
          engine::guarded("ThreadTaskMaster", [&] { task->Execute(); });
          task->finished = true;
          queues->Use()->done.push_back(std::move(task));
        }
      });
    }
  }
};

int ThreadTaskMaster::SLAVE_COUNT() {
  LUA_STATIC_GET(ThreadTaskMaster, SLAVE_COUNT);
  // 8 processors give 7 workers, and a single one still gives 1.
  static const int count = std::max(engine::device().processors - 1, 1);
  return count;
}

ThreadTaskMaster::ThreadTaskMaster() : queues_(std::make_shared<Locked<Queues>>()) {
  LUA_CONSTRUCTOR(ThreadTaskMaster);
}

ThreadTaskMaster::~ThreadTaskMaster() { queues_->Use()->isActive = false; }

void ThreadTaskMaster::Start() {
  LUA_METHOD(Start);
  queues_->Use()->isActive = true;
  Queues::CallWorkers(queues_);
}

void ThreadTaskMaster::AddTask(SlaveFunc taskFunc, FinishFunc cb, float arg1) {
  LUA_METHOD(AddTask, taskFunc, cb, arg1);
  queues_->Use()->waiting.push_back(New<FixedTask>(taskFunc, cb, arg1));
  Queues::CallWorkers(queues_);
}

void ThreadTaskMaster::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Jobs that a callback adds are called back in a later frame, however soon they are done.
  const std::deque<Ref<FixedTask>> done = std::exchange(queues_->Use()->done, {});
  // The list was taken out beforehand, so a callback may call AddTask while this loop runs.
  for (const Ref<FixedTask>& task : done) {
    engine::guarded("ThreadTaskMaster", [&] { task->OnFinish(); });
  }
}

void ThreadTaskMaster::OnDestroy() {
  LUA_METHOD(OnDestroy);
  queues_->Use()->isActive = false;
  ModuleManager::OnDestroy();
}

}  // namespace client

template class client::ManagerBase<client::ThreadTaskMaster>;
template class client::ModuleManager<client::ThreadTaskMaster>;
