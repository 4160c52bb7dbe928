#include "engine/base/pool.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <semaphore>
#include <thread>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/pool_turns.h"

namespace engine {
namespace {

constexpr int mostWorkers = 64;  // workers for usual work, and as many for waiting on servers

// The pool is never torn down: workers may be busy while the process ends.
class Pool {
 public:
  // Each worker sleeps on its own, so that a call wakes nobody else and has to wait for nobody.
  struct Worker {
    std::function<void()> action;
    std::binary_semaphore called{0};
  };
  // Workers for one kind of work.
  struct Crew {
    std::deque<std::function<void()>> waiting;
    std::vector<Worker*> idle;
    int workers = 0;
  };

  static Pool& get() {
    static auto* one = new Pool;
    return *one;
  }

  void run(Crew& crew, std::function<void()> action) {
    std::unique_lock held(lock_);
    ++left_;
    if (!crew.idle.empty()) {
      Worker& worker = *crew.idle.back();
      crew.idle.pop_back();
      held.unlock();
      worker.action = std::move(action);
      worker.called.release();
      return;
    }
    crew.waiting.push_back(std::move(action));
    if (crew.workers == mostWorkers) return;
    std::thread([this, &crew] { work(crew); }).detach();
    ++crew.workers;
  }

  // Gives the action to an idle worker, or to a new one while the processor has a core for it. Else
  // drops the action.
  void lendHand(std::function<void()> action) {
    {
      std::lock_guard held(lock_);
      if (usual.idle.empty() && usual.workers >= cores()) return;
    }
    run(usual, std::move(action));
  }

  void runInTurn(std::function<void()> action) {
    std::unique_lock held(lock_);
    if (!inTurn_) {
      held.unlock();
      return run(usual, std::move(action));
    }
    turns_.push_back(std::move(action));
  }
  void keepTurns(bool inTurn) {
    {
      std::lock_guard held(lock_);
      inTurn_ = inTurn;
    }
    finishTurns();
  }
  void finishTurns() {
    {
      std::lock_guard held(lock_);
      if (turns_.empty()) return;
    }
    run(usual, [this] {
      while (std::function<void()> next = takeTurn()) guarded("worker", next);
      turnsDone_.release();
    });
    turnsDone_.acquire();
  }

  void wait() {
    finishTurns();
    std::unique_lock held(lock_);
    rested_.wait(held, [this] { return left_ == 0; });
  }

  Crew usual, web;

 private:
  std::function<void()> takeTurn() {
    std::lock_guard held(lock_);
    if (turns_.empty()) return {};
    std::function<void()> first = std::move(turns_.front());
    turns_.pop_front();
    return first;
  }

  void work(Crew& crew) {
    Worker self;
    std::unique_lock held(lock_);
    while (true) {
      if (crew.waiting.empty()) {
        crew.idle.push_back(&self);
        held.unlock();
        self.called.acquire();
      } else {
        self.action = std::move(crew.waiting.front());
        crew.waiting.pop_front();
        held.unlock();
      }
      guarded("worker", self.action);
      self.action = nullptr;  // the action's data is freed before others hear that it is over
      held.lock();
      if (--left_ == 0) rested_.notify_all();
    }
  }

  std::mutex lock_;
  std::condition_variable rested_;
  int left_ = 0;  // actions that wait for a worker or run, but not those that wait for their turn
  bool inTurn_ = false;
  std::deque<std::function<void()>> turns_;
  std::binary_semaphore turnsDone_{0};
};

}  // namespace

int cores() {
  static const int count = std::max<int>(std::thread::hardware_concurrency(), 1);
  return count;
}

void runOnPool(std::function<void()> action) { Pool::get().runInTurn(std::move(action)); }

void runOnWebPool(std::function<void()> action) {
  Pool::get().run(Pool::get().web, std::move(action));
}

void waitForPool() { Pool::get().wait(); }

void PoolTurns::keep(bool inTurn) { Pool::get().keepTurns(inTurn); }
void PoolTurns::finish() { Pool::get().finishTurns(); }
void PoolTurns::runAtOnce(std::function<void()> action) {
  Pool::get().run(Pool::get().usual, std::move(action));
}
void PoolTurns::lendHand(std::function<void()> action) { Pool::get().lendHand(std::move(action)); }

}  // namespace engine
