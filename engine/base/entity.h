#pragma once
#include <string>
#include <vector>

#include "engine/base/object.h"

namespace engine {

// Base of scene objects, components and assets: things with a number and a name that can be
// destroyed while others still hold them.
class Entity : public Object {
 public:
  Entity();
  ~Entity() override;

  // An entity's number is positive, comes from one counter and is never given twice in a run.
  int id() const { return id_; }
  virtual std::string name() const { return name_; }
  virtual void setName(const std::string& name) { name_ = name; }
  // The memory of the object itself in bytes. Assets add the data that they hold besides.
  virtual size_t memorySize() const;
  BOOST_DESCRIBE_CLASS(Entity, (Object), (), (), ())

 protected:
  const std::string& ownName() const { return name_; }
  // Carries out the destruction of an entity. A scene object takes its subtree along and calls
  // it back first.
  virtual void die() { markGone(); }

 private:
  friend void destroyNow(const Ref<Entity>& entity);
  friend std::vector<Ref<Entity>> liveEntities();
  friend std::vector<std::string> entitiesInMemory(int afterId);

  const int id_;
  std::string name_;
  // The neighbours in the chain of all entities in memory, newest first.
  Entity* previous_ = nullptr;
  Entity* next_ = nullptr;
};

// Destroys an entity at the end of the frame; until then it is fully usable. Destroying none, or
// the same entity twice, does no harm.
void destroy(const Ref<Entity>& entity);

// Destroys an entity at once: it reads as none when this returns. Its memory stays until the end of
// the frame, so that a method of it that is still running may return.
void destroyNow(const Ref<Entity>& entity);

// Carries out, at the end of the frame, all destructions that were asked for, in the order of the
// calls, with those that are asked for meanwhile. Then frees the memory.
void finishDestroying();

// All entities that are in memory and not destroyed, by id.
std::vector<Ref<Entity>> liveEntities();
template <class T>
std::vector<Ref<T>> liveObjects() {
  std::vector<Ref<T>> found;
  for (const Ref<Entity>& entity : liveEntities()) {
    if (Ref<T> fits = refCast<T>(entity)) found.push_back(std::move(fits));
  }
  return found;
}

// Memory of the process heap in use, in bytes.
size_t heapBytes();
// Whether the process heap holds more than so many bytes. Costs little as long as the whole
// process holds less.
bool heapAbove(int64_t bytes);

// Kind and name of every entity with an id above this one that is still in memory,
// destroyed or not.
std::vector<std::string> entitiesInMemory(int afterId);

// Scene, assets and user interface belong to the main thread: throws WrongThread anywhere else.
void requireMainThread();

}  // namespace engine
