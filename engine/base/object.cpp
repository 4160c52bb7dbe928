#include "engine/base/object.h"

#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

// This runs before `main`, so on the thread that starts the program: that is the main thread.
[[maybe_unused]] const bool marked = detail::isMainThread = true;

struct Leftovers {
  std::mutex lock;
  std::vector<Object*> objects;  // objects that a worker let go of, once for each count
  std::vector<Ref<Object>> keptForFrame;
};

// The list of leftovers is never torn down: workers may let go of objects while the process ends.
Leftovers& leftovers() {
  static auto* list = new Leftovers;
  return *list;
}

class CellLock {
 public:
  explicit CellLock(detail::WeakCell* cell) : cell_(cell) {
    while (cell_->busy.test_and_set(std::memory_order_acquire)) std::this_thread::yield();
  }
  ~CellLock() { cell_->busy.clear(std::memory_order_release); }

 private:
  detail::WeakCell* cell_;
};

}  // namespace

namespace detail {

void dropCell(WeakCell* cell) {
  if (cell->watchers.fetch_sub(1, std::memory_order_acq_rel) == 1) delete cell;
}

void throwNoObject() { throw NoObject(); }

Object* claimOnWorker(WeakCell* cell) {
  CellLock lock(cell);
  Object* object = cell->object;
  if (!object || object->gone()) return nullptr;
  int count = object->shared_.load(std::memory_order_relaxed);
  while (count > 0) {
    if (object->shared_.compare_exchange_weak(count, count + 1, std::memory_order_acq_rel)) {
      return object;
    }
  }
  return nullptr;  // the last Ref has just gone, and the object is about to end
}

}  // namespace detail

void (*Object::onGone)(Object* object) = nullptr;
void (*Object::onEnd)(Object* object) = nullptr;

Object::~Object() {
  if (heldOutside_ && onEnd) onEnd(this);
  if (detail::WeakCell* cell = cell_.load(std::memory_order_acquire)) {
    {
      CellLock lock(cell);
      cell->object = nullptr;
    }
    detail::dropCell(cell);
  }
}

bool Object::isHeldOnce() const {
  detail::WeakCell* cell = cell_.load(std::memory_order_acquire);
  bool isWatched = cell && cell->watchers.load(std::memory_order_relaxed) > 1;
  return own_ == 1 && shared_.load(std::memory_order_relaxed) == 1 && !isWatched && !heldOutside_;
}

void Object::markGone() {
  gone_.store(true, std::memory_order_relaxed);
  if (heldOutside_ && onGone) onGone(this);
}

void Object::addFirstOrShared() {
  shared_.fetch_add(1, std::memory_order_relaxed);
  if (onMainThread()) own_ = 1;
}

void Object::releaseLastOrShared() {
  if (onMainThread()) {
    own_ = 0;  // only the main thread's last Ref, or one from a worker, comes here
    // The slow atomic step is spared when nobody else could take the object meanwhile.
    bool isAlone = shared_.load(std::memory_order_acquire) == 1 && !cell_;
    if (isAlone) shared_.store(0, std::memory_order_relaxed);
    if (isAlone || shared_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    return;
  }
  int count = shared_.load(std::memory_order_relaxed);
  while (count > 1) {
    if (shared_.compare_exchange_weak(count, count - 1, std::memory_order_acq_rel)) return;
  }
  // The last shared count may stand for all Refs of the main thread, so only the main
  // thread may drop it.
  std::lock_guard lock(leftovers().lock);
  leftovers().objects.push_back(this);
}

detail::WeakCell* Object::cell() {
  detail::WeakCell* present = cell_.load(std::memory_order_acquire);
  if (present) return present;
  auto* fresh = new detail::WeakCell;
  fresh->object = this;
  if (cell_.compare_exchange_strong(present, fresh, std::memory_order_acq_rel)) return fresh;
  delete fresh;  // another thread was faster to make the object's cell
  return present;
}

void sweepWorkerLeftovers() {
  std::vector<Object*> objects;
  {
    std::lock_guard lock(leftovers().lock);
    objects.swap(leftovers().objects);
  }
  for (Object* object : objects) object->release();
}

void keepForFrame(Ref<Object> object) {
  std::lock_guard lock(leftovers().lock);
  leftovers().keptForFrame.push_back(std::move(object));
}

void dropKeptForFrame() {
  std::vector<Ref<Object>> objects;
  {
    std::lock_guard lock(leftovers().lock);
    objects.swap(leftovers().keptForFrame);
  }
}

}  // namespace engine
