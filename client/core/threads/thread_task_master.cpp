#include "client/core/threads/thread_task_master.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "client/core/manager_bodies.h"
#include "engine/base/log.h"
#include "engine/device/device.h"

namespace client {

using Parallal::FixedTask;

struct ThreadTaskMaster::Queues {
  using Queue = std::deque<Ref<FixedTask>>;

  std::mutex lock;
  std::condition_variable taskEvent;
  Queue taskQueue, doneQueue;
  Queue tempQueue;  // for reuse
  bool isActive = false;

  // The first of a queue, or none.
  Ref<FixedTask> Take(Queue& queue) {
    std::lock_guard held(lock);
    if (queue.empty()) return none;
    Ref<FixedTask> first = std::move(queue.front());
    queue.pop_front();
    return first;
  }
  Queue TakeAll(Queue& queue) {
    std::lock_guard held(lock);
    return std::exchange(queue, {});
  }
  void Put(Queue& queue, Ref<FixedTask> task) {
    std::lock_guard held(lock);
    queue.push_back(std::move(task));
  }

  void Slave() {
    std::unique_lock held(lock);
    while (true) {
      taskEvent.wait(held, [this] { return !isActive || !taskQueue.empty(); });
      if (!isActive) return;
      Ref<FixedTask> task = std::move(taskQueue.front());
      taskQueue.pop_front();
      held.unlock();
      engine::guarded("ThreadTaskMaster", [&] { task->Execute(); });
      task->finished = true;
      held.lock();
      doneQueue.push_back(std::move(task));
    }
  }

  // Answers what it was before.
  bool SetActive(bool active) {
    std::lock_guard held(lock);
    taskEvent.notify_all();
    return std::exchange(isActive, active);
  }
};

int ThreadTaskMaster::SLAVE_COUNT() {
  LUA_STATIC_GET(ThreadTaskMaster, SLAVE_COUNT);
  static const int count = std::max(engine::device().processors - 1, 1);
  return count;
}

ThreadTaskMaster::ThreadTaskMaster() : queues_(std::make_shared<Queues>()) {
  LUA_CONSTRUCTOR(ThreadTaskMaster);
}

ThreadTaskMaster::~ThreadTaskMaster() { queues_->SetActive(false); }

void ThreadTaskMaster::Start() {
  LUA_METHOD(Start);
  ModuleManager::Start();
  if (queues_->SetActive(true)) return;
  for (int i = 0; i < SLAVE_COUNT(); ++i) {
    std::thread([queues = queues_] { queues->Slave(); }).detach();
  }
}

void ThreadTaskMaster::AddTask(SlaveFunc taskFunc, FinishFunc cb, float arg1) {
  LUA_METHOD(AddTask, taskFunc, cb, arg1);
  Ref<FixedTask> task = queues_->Take(queues_->tempQueue);
  if (task) {
    task->mainFunc = std::move(taskFunc);
    task->finishFunc = std::move(cb);
    task->arg1 = arg1;
    task->finished = false;
  } else {
    task = New<FixedTask>(std::move(taskFunc), std::move(cb), arg1);
  }
  queues_->Put(queues_->taskQueue, std::move(task));
  queues_->taskEvent.notify_one();
}

void ThreadTaskMaster::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // What a callback adds comes back in a later frame, however soon it is done.
  for (Ref<FixedTask>& task : queues_->TakeAll(queues_->doneQueue)) {
    engine::guarded("ThreadTaskMaster", [&] { task->OnFinish(); });
    task->mainFunc = none;  // with what it holds
    task->finishFunc = none;
    queues_->Put(queues_->tempQueue, std::move(task));
  }
}

void ThreadTaskMaster::End() {
  LUA_METHOD(End);
  queues_->SetActive(false);
  ModuleManager::End();
}

void ThreadTaskMaster::Dispose() {
  LUA_METHOD(Dispose);
  queues_->SetActive(false);
  ModuleManager::Dispose();
}

}  // namespace client

template class client::ManagerBase<client::ThreadTaskMaster>;
template class client::ModuleManager<client::ThreadTaskMaster>;
