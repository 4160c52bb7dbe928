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

// Short work on the pool's workers (engine/base/pool.h), cut into batches. Results don't depend on how
// many workers take part. What a job uses must stay until it is done.
class Job {
 public:
  Job(None = none) {}
  explicit Job(std::shared_ptr<detail::Work> work) : work_(std::move(work)) {}

  // None is done.
  bool done() const;
  // Starts it with all that it follows, lends a hand, and returns when it is done. Throws what failed.
  void wait() const;

  // Starts what is scheduled. What is held starts only when the main thread waits for it: jobs on
  // transforms, and all that follow them.
  static void flush();
  // Waits for what is scheduled, or for what is held. Failures stay with their jobs. Does nothing
  // inside a job.
  static void finishAll();
  static void finishHeld();

 private:
  friend Job detail::schedule(detail::Cut cut, const Job& after);

  std::shared_ptr<detail::Work> work_;
};

namespace detail {

// How a job is cut: `begin` is called once, when all that it follows is done, and answers the number
// of batches; `run` does one of them.
struct Cut {
  std::function<int()> begin;
  std::function<void(int batch)> run;
  int most;           // batches there can be
  bool held = false;  // runs only while the main thread waits for it
};

}  // namespace detail

// Calls body(index) for 0 to count - 1. One worker takes the indices of a batch, in ascending order.
// The job begins when the other one is done; when that failed, it fails alike and does nothing.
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
