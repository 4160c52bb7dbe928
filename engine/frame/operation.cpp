/*
 * Sees operations through from their start to their callbacks. A new one lists itself, and whoever
 * carries it out hands in the last step with readyWith(). Between frames, completeOperations()
 * runs that step on the main thread and then the callbacks. One lock, shared by all operations,
 * guards the ready flag and the last step.
 */
#include "engine/frame/operation.h"

#include <condition_variable>
#include <mutex>

#include "engine/base/pool_turns.h"
#include "engine/frame/loop.h"

namespace engine {

// All operations that are under way or have callbacks to call, in order of their start.
struct Operations {
  std::mutex lock;
  std::condition_variable changed;
  std::vector<Ref<AnyOperation>> all;  // only the main thread uses this list

  static Operations& get() {
    // Never deleted, so that a worker that finishes late still finds the lock.
    static auto* one = [] {
      Loop::atEnd([] {
        for (const Ref<AnyOperation>& operation : std::exchange(get().all, {})) operation->cancel();
      });
      return new Operations;
    }();
    return *one;
  }

  void finishWorkers() {
    for (const Ref<AnyOperation>& operation : all) {
      // Waits only for marked operations: the others may need the main thread, which stands still
      // here.
      if (operation->onWorker_ && !operation->cancelled_) waitFor(*operation);
    }
  }

  void waitFor(const AnyOperation& operation) {
    PoolTurns::finish();
    std::unique_lock held(lock);
    changed.wait(held, [&] { return operation.ready_; });
  }

  // Does the last step of an operation that is ready.
  void complete(AnyOperation& operation) {
    std::function<void()> finish;
    {
      std::lock_guard held(lock);
      if (!operation.ready_ || operation.done_) return;
      finish = std::move(operation.finish_);
    }
    // Runs without the lock, as the last step may make another operation ready, which takes the
    // same lock.
    guarded("operation", finish);
    // Set even when the last step failed; the result then keeps its neutral value.
    operation.done_ = true;
  }

  static void callBack(AnyOperation& operation) {
    for (const Callback<void()>& callback : std::exchange(operation.callbacks_, {})) {
      guarded("completion of an operation", callback);
    }
  }
};

AnyOperation::AnyOperation() { Operations::get().all.emplace_back(this); }

void AnyOperation::completed(Callback<void()> callback) {
  if (cancelled_) return;
  // A done operation may have left the list and needs a place on it to be called back. Being
  // listed twice does no harm, since the first turn takes the callbacks away.
  if (done_ && callbacks_.empty()) Operations::get().all.emplace_back(this);
  callbacks_.push_back(std::move(callback));
}

void AnyOperation::cancel() {
  cancelled_ = true;
  callbacks_.clear();
}

void AnyOperation::readyWith(std::function<void()> finish) {
  Operations& operations = Operations::get();
  std::lock_guard held(operations.lock);
  // The first last step wins; a later one is ignored.
  if (ready_) return;
  finish_ = std::move(finish);
  ready_ = true;
  operations.changed.notify_all();
}

// Only for operations that get ready without the main thread, which is blocked here.
void waitNow(const Ref<AnyOperation>& operation) {
  if (!operation || operation->cancelled()) return;
  Operations::get().waitFor(*operation);
  Operations::get().complete(*operation);
}

void completeOperations() {
  Operations& operations = Operations::get();
  if (AnyOperation::finishAll) operations.finishWorkers();
  std::vector<Ref<AnyOperation>> underWay;
  // Takes the list away, as callbacks may start operations while it is walked. If A completes and
  // starts C while B isn't ready, the new list is B, C, still in order of start.
  for (const Ref<AnyOperation>& operation : std::exchange(operations.all, {})) {
    if (operation->cancelled()) continue;
    operations.complete(*operation);
    if (operation->done()) {
      operations.callBack(*operation);
    } else {
      underWay.push_back(operation);
    }
  }
  // Operations that started meanwhile complete the next time.
  operations.all.insert(operations.all.begin(), underWay.begin(), underWay.end());
}

}  // namespace engine
