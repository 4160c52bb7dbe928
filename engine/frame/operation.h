#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/base/callback.h"
#include "engine/base/log.h"
#include "engine/base/pool.h"

namespace engine {

// Something that takes a while: a load, a download, the opening of a scene. It is never done inside
// the call that starts it, only between frames; operations that are ready then complete in order of
// their start.
class AnyOperation : public Object {
 public:
  AnyOperation();

  // While true, whatever is pending completes between the next two frames, however slow
  // the workers are.
  static inline bool finishAll = false;

  bool done() const { return done_; }
  // How much of the operation is done, from 0 to 1.
  float progress() const { return done_ ? 1 : progress_.load(); }
  // Calls back once between frames, when the operation is done; also for one that is done already.
  void completed(Callback<void()> callback);
  // A cancelled operation never completes, and its callbacks never run.
  void cancel();
  bool cancelled() const { return cancelled_; }

  // Tells how much of the operation is done. For those who carry it out, on any thread.
  void setProgress(float progress) { progress_ = progress; }
  // Marks an operation that a worker finishes without help of the main thread, so that tests can
  // wait for it between two frames.
  void markOnWorker() { onWorker_ = true; }

 protected:
  // Takes the last step of the operation, which the main thread will do between frames.
  void readyWith(std::function<void()> finish);

 private:
  friend struct Operations;

  std::function<void()> finish_;  // guarded by the lock of all operations
  bool ready_ = false;            // guarded by the lock of all operations, too
  std::atomic<bool> cancelled_ = false;
  std::atomic<float> progress_ = 0;
  bool onWorker_ = false;
  bool done_ = false;
  std::vector<Callback<void()>> callbacks_;
};

template <class T>
class Operation : public AnyOperation {
 public:
  // What the operation brought: the neutral value until it is done, and when it failed.
  const T& result() const { return result_; }

  // Gives an operation its result; for those who carry it out, once, on any thread. A function
  // makes the result on the main thread, as the operation completes; when it fails there is none.
  void finish(T result) {
    readyWith([this, result = std::move(result)]() mutable { result_ = std::move(result); });
  }
  template <class Make>
    requires std::is_invocable_r_v<T, Make&>
  void finish(Make make) {
    readyWith([this, make = std::move(make)]() mutable { result_ = make(); });
  }

 private:
  T result_{};
};

// Runs `work` on the pool and hands its answer to `make`, which makes the operation's result of it
// on the main thread. When either fails, the failure is logged and there is no result.
template <class Work, class Make>
auto inBackground(Work work, Make make) {
  using Result = std::invoke_result_t<Make&, std::invoke_result_t<Work&>>;
  auto operation = New<Operation<Result>>();
  operation->markOnWorker();
  runOnPool([operation, work = std::move(work), make = std::move(make)]() mutable {
    bool well = !operation->cancelled() && guarded("operation", [&] {
      auto found = std::make_shared<std::invoke_result_t<Work&>>(work());
      operation->finish(
          [found, make = std::move(make)]() mutable { return make(std::move(*found)); });
    });
    if (!well) operation->finish(Result());
  });
  return operation;
}

// Blocks until the operation is done, without frames passing. Its callbacks still wait for the end
// of the frame. An operation that is none does no harm.
void waitNow(const Ref<AnyOperation>& operation);

// Completes the operations that are ready. The frame loop calls this between frames.
void completeOperations();

}  // namespace engine
