#include "engine/base/pool.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/log.h"

namespace engine {
namespace {

constexpr int mostWorkers = 64;

// Never torn down: workers may be busy while the process ends.
class Pool {
 public:
  static Pool& get() {
    static auto* one = new Pool;
    return *one;
  }

  void run(std::function<void()> action) {
    std::lock_guard held(lock_);
    waiting_.push_back(std::move(action));
    if (static_cast<int>(waiting_.size()) <= idle_ || workers_ == mostWorkers) {
      changed_.notify_all();
      return;
    }
    std::thread([this] { work(); }).detach();
    ++workers_;
  }

  void wait() {
    std::unique_lock held(lock_);
    changed_.wait(held, [this] { return waiting_.empty() && busy_ == 0; });
  }

 private:
  void work() {
    std::unique_lock held(lock_);
    while (true) {
      ++idle_;
      changed_.wait(held, [this] { return !waiting_.empty(); });
      --idle_;
      ++busy_;
      std::function<void()> action = std::move(waiting_.front());
      waiting_.pop_front();
      held.unlock();
      guarded("worker", action);
      action = nullptr;  // what it holds goes before others hear that it is over
      held.lock();
      if (--busy_ == 0) changed_.notify_all();
    }
  }

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::function<void()>> waiting_;
  int workers_ = 0, idle_ = 0, busy_ = 0;
};

}  // namespace

void runOnPool(std::function<void()> action) { Pool::get().run(std::move(action)); }

void waitForPool() { Pool::get().wait(); }

}  // namespace engine
