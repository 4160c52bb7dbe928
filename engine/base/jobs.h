#pragma once
#include <functional>
#include <memory>

#include "engine/base/object.h"

namespace engine {

class Job;
namespace detail {
class Work;
struct Cut;
Job schedule(Cut cut, const Job& after);
}  // namespace detail

// Short work on the pool's workers (engine/base/pool.h), cut into batches. Results don't depend on
// how many workers take part. What a job uses must stay until it is done.
class Job {
 public:
  Job(None = none) {}
  explicit Job(std::shared_ptr<detail::Work> work) : work_(std::move(work)) {}

  // Whether the job is done. An empty job always is.
  bool done() const;
  // Starts the job with all jobs that it follows, lends a hand, and returns when it is done. Throws
  // what failed in it.
  void wait() const;

  // Starts all scheduled jobs except held ones. Held are jobs on transforms and all that follow
  // them: they start only when the main thread waits for them.
  static void flush();
  // Waits for all scheduled jobs, or only for the held ones. Failures stay with their jobs. Does
  // nothing inside a job.
  static void finishAll();
  static void finishHeld();

 private:
  friend Job detail::schedule(detail::Cut cut, const Job& after);

  std::shared_ptr<detail::Work> work_;
};

namespace detail {

// How a job is cut into batches: `begin` is called once, when all jobs that it follows are done,
// and answers the number of batches; `run` does one batch.
struct Cut {
  std::function<int()> begin;
  std::function<void(int batch)> run;
  int most;           // the largest number of batches that the job can have
  bool held = false;  // a held job runs only while the main thread waits for it
};

}  // namespace detail

// Makes a job that calls body(index) for 0 to count - 1. One worker takes the indices of a batch,
// in ascending order. The job begins when the job `after` is done; when that failed, it fails alike
// and does nothing.
template <class Body>
Job parallelFor(int count, int batch, Body body, const Job& after = none) {
  if (batch < 1) batch = 1;
  int batches = count > 0 ? (count - 1) / batch + 1 : 0;
  auto run = [=](int number) {
    int begin = number * batch, end = count - begin > batch ? begin + batch : count;
    for (int i = begin; i < end; ++i) body(i);
  };
  return detail::schedule({[batches] { return batches; }, run, batches}, after);
}

}  // namespace engine
