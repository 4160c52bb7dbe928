#include "engine/base/entity.h"

#include <malloc.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <mutex>

#include "engine/base/log.h"

namespace engine {
namespace {

std::atomic<int> lastId{0};

std::mutex chainLock;
Entity* newest = nullptr;

std::vector<Ref<Entity>>& waiting() {
  static auto* list = new std::vector<Ref<Entity>>;
  return *list;
}

// Destroyed entities that may still be running one of their methods.
std::vector<Ref<Entity>>& dead() {
  static auto* list = new std::vector<Ref<Entity>>;
  return *list;
}

// The memory in bytes that the process has for itself, in RAM or swapped out.
int64_t ownMemory() {
  std::ifstream status("/proc/self/status");
  int64_t kilobytes = 0;
  for (std::string line; std::getline(status, line);) {
    if (line.starts_with("RssAnon:") || line.starts_with("VmSwap:")) {
      kilobytes += std::atoll(line.c_str() + line.find(':') + 1);
    }
  }
  return kilobytes > 0 ? kilobytes << 10 : INT64_MAX;  // some systems don't tell a process's memory
}

}  // namespace

Entity::Entity() : id_(++lastId) {
  std::lock_guard lock(chainLock);
  next_ = newest;
  if (next_) next_->previous_ = this;
  newest = this;
}

Entity::~Entity() {
  std::lock_guard lock(chainLock);
  (previous_ ? previous_->next_ : newest) = next_;
  if (next_) next_->previous_ = previous_;
}

size_t Entity::memorySize() const {
  return malloc_usable_size(const_cast<void*>(dynamic_cast<const void*>(this)));
}

void destroy(const Ref<Entity>& entity) {
  if (entity) waiting().push_back(entity);
}

void destroyNow(const Ref<Entity>& entity) {
  if (!entity) return;
  Ref<Entity> keep = entity;  // the caller's reference may stand inside the entity
  dead().push_back(keep);
  keep->die();
}

void finishDestroying() {
  for (size_t i = 0; i < waiting().size(); ++i) {
    Ref<Entity> next = std::move(waiting()[i]);
    guarded("destroy", [&] { destroyNow(next); });
  }
  waiting().clear();
  std::vector<Ref<Entity>> memory;
  memory.swap(dead());
  memory.clear();
  if (dead().empty()) dead().swap(memory);  // the list keeps its room for the next frame
  sweepWorkerLeftovers();
}

std::vector<Ref<Entity>> liveEntities() {
  std::vector<Ref<Entity>> live;
  {
    std::lock_guard lock(chainLock);
    for (Entity* entity = newest; entity; entity = entity->next_) {
      // An entity in memory can't always be taken: its last reference may have gone just now.
      if (Ref<Entity> taken = Weak<Entity>(entity).lock()) live.push_back(std::move(taken));
    }
  }
  std::sort(live.begin(), live.end(), [](auto& a, auto& b) { return a->id() < b->id(); });
  return live;
}

// Counting the heap's memory is slow: it walks through all free pieces.
size_t heapBytes() { return mallinfo2().uordblks; }

bool heapAbove(int64_t bytes) {
  return ownMemory() > bytes && static_cast<int64_t>(heapBytes()) > bytes;
}

std::vector<std::string> entitiesInMemory(int afterId) {
  std::vector<std::string> found;
  std::lock_guard lock(chainLock);
  for (Entity* entity = newest; entity; entity = entity->next_) {
    if (entity->id() <= afterId) continue;
    found.push_back(typeName(typeid(*entity)) + " \"" + entity->name() + "\"");
  }
  return found;
}

void requireMainThread() {
  if (!onMainThread()) throw WrongThread("The scene was touched outside the main thread");
}

}  // namespace engine
