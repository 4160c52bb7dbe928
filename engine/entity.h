#pragma once
#include <string>

#include "engine/object.h"

namespace engine {

// Base of scene objects, components and assets: things with a number and a name that can be
// destroyed while others still hold them.
class Entity : public Object {
 public:
  Entity();

  // Positive, from one counter, never given twice in a run.
  int id() const { return id_; }
  virtual std::string name() const { return name_; }
  virtual void setName(const std::string& name) { name_ = name; }
  BOOST_DESCRIBE_CLASS(Entity, (Object), (), (), ())

 protected:
  // Carries out the destruction. A scene object takes its subtree along and calls it back first.
  virtual void die() { markGone(); }

 private:
  friend void destroyNow(const Ref<Entity>& entity);

  const int id_;
  std::string name_;
};

// Takes effect at the end of the frame; until then the entity is fully usable. None is harmless, and
// so is destroying twice.
void destroy(const Ref<Entity>& entity);

// The entity reads as none when this returns. Its memory stays until the end of the frame, so that a
// method of it that is still running may return.
void destroyNow(const Ref<Entity>& entity);

// The end of the frame: carries out what was asked for, in order of the calls, with what is destroyed
// meanwhile, then frees the memory.
void finishDestroying();

}  // namespace engine
