#include "engine/entity.h"

#include <atomic>
#include <vector>

#include "engine/log.h"

namespace engine {
namespace {

std::atomic<int> lastId{0};

std::vector<Ref<Entity>>& waiting() {
  static auto* list = new std::vector<Ref<Entity>>;
  return *list;
}

// Destroyed, but perhaps still running one of its methods.
std::vector<Ref<Entity>>& dead() {
  static auto* list = new std::vector<Ref<Entity>>;
  return *list;
}

}  // namespace

Entity::Entity() : id_(++lastId) {}

void destroy(const Ref<Entity>& entity) {
  if (entity) waiting().push_back(entity);
}

void destroyNow(const Ref<Entity>& entity) {
  if (!entity) return;
  Ref<Entity> keep = entity;  // the caller's reference may be the entity's own
  dead().push_back(keep);
  keep->die();
}

void finishDestroying() {
  for (size_t i = 0; i < waiting().size(); ++i) {
    Ref<Entity> next = waiting()[i];
    guarded("destroy", [&] { destroyNow(next); });
  }
  waiting().clear();
  auto memory = std::move(dead());
  dead().clear();
  memory.clear();
  sweepWorkerLeftovers();
}

}  // namespace engine
