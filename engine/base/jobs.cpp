#include "engine/base/jobs.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <ranges>
#include <vector>

#include "engine/base/entity.h"
#include "engine/base/log.h"
#include "engine/base/pool_turns.h"

namespace engine {
namespace detail {
namespace {

// All jobs that are scheduled and not done, in order. Never torn down: workers may be busy while
// the process ends.
struct Schedule {
  std::mutex lock;
  std::vector<std::shared_ptr<Work>> works;
  std::atomic<int> count{0};

  void add(std::shared_ptr<Work> work) {
    std::lock_guard guard(lock);
    works.push_back(std::move(work));
    ++count;
  }
  void remove(const Work& work) {
    std::lock_guard guard(lock);
    count -= std::erase_if(works, [&](const auto& one) { return one.get() == &work; });
  }
  std::vector<std::shared_ptr<Work>> all() {
    if (count == 0) return {};
    std::lock_guard guard(lock);
    return works;
  }
};

Schedule& pending() {
  static auto* one = new Schedule;
  return *one;
}

thread_local bool insideJob = false;

}  // namespace

class Work : public std::enable_shared_from_this<Work> {
 public:
  Work(Cut cut, std::shared_ptr<Work> after)
      : after_(std::move(after)),
        cut_(std::move(cut)),
        most_(std::max(cut_.most, after_ ? after_->most_ : 0)),
        held_(cut_.held || (after_ && after_->held_)) {}

  // A job's failure that nobody asked for is at least written to the log.
  ~Work() {
    if (failure_ && !told_) guarded("job", [this] { std::rethrow_exception(failure_); });
  }

  bool done() const { return left_.load(std::memory_order_acquire) == 0; }
  bool failed() const { return failure_ != nullptr; }  // known only once the job is done
  bool held() const { return held_; }

  // Whether the caller is the first who wants to start this job, and so has to. Jobs that it
  // follows count as claimed with it.
  bool claim() {
    if (called_) return false;
    for (Work* work = this; work; work = work->after_.get()) work->called_ = true;
    return true;
  }

  // A worker takes part in the job under a number. Each worker calls two more, since waking
  // somebody takes longer than many a batch.
  void join(int number) {
    for (int next : {2 * number + 1, 2 * number + 2}) {
      if (next >= std::min(most_, cores()) || done()) continue;
      PoolTurns::lendHand([self = shared_from_this(), next] { self->join(next); });
    }
    help();
  }
  void start() {
    PoolTurns::runAtOnce([self = shared_from_this()] { self->join(0); });
  }

  // Takes part in the job until no batch is left to begin.
  void help() {
    if (done()) return;
    if (after_) {
      after_->help();
      after_->waitForOthers();
    }
    std::call_once(begun_, [this] { begin(); });
    // While many batches are left each worker takes several at once: workers hold each other up
    // whenever they take some.
    for (int left = batches_ - next_; left > 0; left = batches_ - next_) {
      int count = std::max(left / (2 * cores()), 1);
      int first = next_.fetch_add(count), end = std::min(first + count, batches_);
      for (int batch = first; batch < end; ++batch) attempt(batch, [&] { cut_.run(batch); });
      if (first < end) finishBatches(end - first);
    }
  }
  void waitForOthers() {
    for (int left = left_; left > 0; left = left_) left_.wait(left);
  }

  void finish() {
    if (done()) return;
    if (held_) requireMainThread();
    claim() ? join(0) : help();
    waitForOthers();
  }

  void throwFailure() {
    if (!failure_) return;
    told_ = true;
    std::rethrow_exception(failure_);
  }

 private:
  void begin() {
    if (after_ && after_->failed()) {
      failure_ = after_->failure_;
      after_->told_ = true;
    } else {
      attempt(0, [this] { batches_ = cut_.begin(); });
    }
    left_ += batches_;
    finishBatches(1);
  }

  // When several batches of a job fail, the failure of the first batch counts, whoever was faster.
  template <class Function>
  void attempt(int batch, Function&& function) {
    bool outer = std::exchange(insideJob, true);
    try {
      function();
    } catch (...) {
      std::lock_guard guard(failing_);
      if (!failure_ || batch < failedBatch_) {
        failure_ = std::current_exception();
        failedBatch_ = batch;
      }
    }
    insideJob = outer;
  }

  void finishBatches(int count) {
    if ((left_ -= count) > 0) return;
    left_.notify_all();
    pending().remove(*this);
  }

  const std::shared_ptr<Work> after_;
  const Cut cut_;
  const int most_;
  const bool held_;
  std::atomic<bool> called_{false}, told_{false};
  std::once_flag begun_;
  int batches_ = 0;
  std::atomic<int> next_{0};
  std::atomic<int> left_{1};  // unfinished batches, and one for the beginning of the job
  std::mutex failing_;
  std::exception_ptr failure_;
  int failedBatch_ = 0;
};

Job schedule(Cut cut, const Job& after) {
  // A job that went well is forgotten by the next one, so that endless chains of jobs need
  // no more memory.
  bool over = after.done() && !(after.work_ && after.work_->failed());
  auto work = std::make_shared<Work>(std::move(cut), over ? nullptr : after.work_);
  pending().add(work);
  return Job(work);
}

}  // namespace detail

bool Job::done() const { return !work_ || work_->done(); }

void Job::wait() const {
  if (!work_) return;
  work_->finish();
  work_->throwFailure();
}

void Job::flush() {
  for (const auto& work : detail::pending().all() | std::views::reverse) {
    if (!work->held() && work->claim()) work->start();
  }
}

void Job::finishAll() {
  if (detail::insideJob) return;
  for (const auto& work : detail::pending().all()) {
    if (onMainThread() || !work->held()) work->finish();
  }
}

void Job::finishHeld() {
  for (const auto& work : detail::pending().all()) {
    if (work->held()) work->finish();
  }
}

}  // namespace engine
