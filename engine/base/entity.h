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

  // Positive, from one counter, never given twice in a run.
  int id() const { return id_; }
  virtual std::string name() const { return name_; }
  virtual void setName(const std::string& name) { name_ = name; }
  // In bytes; what an asset holds besides is its own to add.
  virtual size_t memorySize() const;
  BOOST_DESCRIBE_CLASS(Entity, (Object), (), (), ())

 protected:
  const std::string& ownName() const { return name_; }
  // Carries out the destruction. A scene object takes its subtree along and calls it back first.
  virtual void die() { markGone(); }

 private:
  friend void destroyNow(const Ref<Entity>& entity);
  friend std::vector<Ref<Entity>> liveEntities();
  friend std::vector<std::string> entitiesInMemory(int afterId);

  const int id_;
  std::string name_;
  Entity* previous_ = nullptr;  // all entities in memory, newest first
  Entity* next_ = nullptr;
};

// Takes effect at the end of the frame; until then the entity is fully usable. None is harmless,
// and so is destroying twice.
void destroy(const Ref<Entity>& entity);

// The entity reads as none when this returns. Its memory stays until the end of the frame, so that
// a method of it that is still running may return.
void destroyNow(const Ref<Entity>& entity);

// The end of the frame: carries out what was asked for, in order of the calls, with what is
// destroyed meanwhile, then frees the memory.
void finishDestroying();

// Everything that is in memory and not destroyed, by id.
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
// Whether that is more than so many bytes. Costs little as long as the whole process holds less.
bool heapAbove(int64_t bytes);

// Kind and name of everything with a higher id that is still in memory, destroyed or not.
std::vector<std::string> entitiesInMemory(int afterId);

// Scene, assets and user interface belong to the main thread: throws WrongThread anywhere else.
void requireMainThread();

}  // namespace engine
