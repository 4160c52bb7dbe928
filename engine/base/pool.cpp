#include "engine/base/pool.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/log.h"

namespace engine {
namespace {

constexpr int mostWorkers = 64;  // of each kind

// Never torn down: workers may be busy while the process ends.
class Pool {
 public:
  // Workers for one kind of work.
  struct Crew {
    std::deque<std::function<void()>> waiting;
    std::condition_variable changed;
    int workers = 0, idle = 0;
  };

  static Pool& get() {
    static auto* one = new Pool;
    return *one;
  }

  void run(Crew& crew, std::function<void()> action) {
    std::unique_lock held(lock_);
    crew.waiting.push_back(std::move(action));
    if (static_cast<int>(crew.waiting.size()) <= crew.idle || crew.workers == mostWorkers) {
      held.unlock();  // or the woken one would have to wait for it
      crew.changed.notify_one();
      return;
    }
    std::thread([this, &crew] { work(crew); }).detach();
    ++crew.workers;
  }

  void wait() {
    std::unique_lock held(lock_);
    rested_.wait(held,
                 [this] { return busy_ == 0 && usual.waiting.empty() && web.waiting.empty(); });
  }

  Crew usual, web;

 private:
  void work(Crew& crew) {
    std::unique_lock held(lock_);
    while (true) {
      ++crew.idle;
      crew.changed.wait(held, [&crew] { return !crew.waiting.empty(); });
      --crew.idle;
      ++busy_;
      std::function<void()> action = std::move(crew.waiting.front());
      crew.waiting.pop_front();
      held.unlock();
      guarded("worker", action);
      action = nullptr;  // what it holds goes before others hear that it is over
      held.lock();
      if (--busy_ == 0) rested_.notify_all();
    }
  }

  std::mutex lock_;
  std::condition_variable rested_;
  int busy_ = 0;
};

}  // namespace

void runOnPool(std::function<void()> action) {
  Pool::get().run(Pool::get().usual, std::move(action));
}

void runOnWebPool(std::function<void()> action) {
  Pool::get().run(Pool::get().web, std::move(action));
}

void waitForPool() { Pool::get().wait(); }

}  // namespace engine
