#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/fast_cast.h"

namespace engine {

// A list of scene objects in child order. Taking an object out costs little, also when
// thousands go at once.
class ObjectList {
 public:
  const std::vector<Ref<SceneObject>>& items() const {
    if (holes_ > 0) closeHoles();
    return items_;
  }
  void add(SceneObject& object);
  void remove(SceneObject& object);
  void move(SceneObject& object, int index);
  int indexOf(const SceneObject& object) const;

 private:
  void closeHoles() const;

  mutable std::vector<Ref<SceneObject>> items_;
  mutable int holes_ = 0;
};

// A named node of a scene with its components. The scene owns it, so others keep it as a Weak. Made
// by createObject (engine/scene/scene.h).
class SceneObject final : public Entity {
 public:
  explicit SceneObject(const std::string& name);
  ~SceneObject() override;

  // The object's name without a copy, for look-ups.
  using Entity::ownName;

  Ref<Transform> transform() const;
  Ref<SceneObject> parent() const { return Ref<SceneObject>(parent_); }
  const std::vector<Ref<SceneObject>>& children() const { return children_.items(); }

  // Makes a component of this object. It wakes inside the call when the object is active in
  // the hierarchy.
  template <class T, class... Arguments>
  Ref<T> add(Arguments&&... arguments) {
    Ref<T> component = New<T>(std::forward<Arguments>(arguments)...);
    attach(component);
    return component;
  }
  // The object's component of this class, made when there is none.
  template <class T>
  Ref<T> getOrAdd() {
    Ref<T> own = get<T>();
    return own ? own : add<T>();
  }
  // Adds a component that was made outside, such as by its class name.
  void attach(const Ref<Component>& component);
  // The object's components in the order of adding; the transform is the first.
  const std::vector<Ref<Component>>& components() const { return components_; }

  // Components by their registered class name, and objects by their path, for callers that
  // know no C++ types.
  Ref<Component> addComponent(const std::string& className);
  Ref<Component> component(const std::string& className) const;
  static Ref<SceneObject> find(const std::string& path);

  // Look-ups of components by class, base class or interface. All but `get` and `all` count only
  // what is active in the hierarchy, unless the inactive ones are asked for too.
  template <class T>
  Ref<T> get() const;
  template <class T>
  std::vector<Ref<T>> all() const;
  // Looks for components in the object itself first, then below it, depth first in child order.
  template <class T>
  Ref<T> inChildren(bool inactiveToo = false) const;
  template <class T>
  std::vector<Ref<T>> allInChildren(bool inactiveToo = false) const;
  // Looks for a component in the object itself first, then in the objects above it;
  // the nearest wins.
  template <class T>
  Ref<T> inParents(bool inactiveToo = false) const;

  // Whether the object is switched on, and whether all objects above it are, too.
  void setActive(bool active);
  bool active() const { return active_; }
  bool activeInHierarchy() const { return activeInHierarchy_; }

  // The object's layer, 0 to 31. Objects below it have layers of their own.
  int layer() const { return layer_; }
  void setLayer(int layer);
  const std::string& tag() const { return tag_; }
  void setTag(const std::string& tag) { tag_ = tag; }
  bool isStatic() const { return static_; }
  void setStatic(bool isStatic) { static_ = isStatic; }

  // The number of the scene that the object belongs to.
  int scene() const;
  BOOST_DESCRIBE_CLASS(SceneObject, (Entity), (), (), ())

 protected:
  void die() override;

 private:
  friend class ObjectList;
  friend class Transform;
  friend class Component;
  friend class Scenes;
  friend Ref<SceneObject> createAsleep(const std::string& name, const Ref<SceneObject>& parent);
  friend void wakeTree(const Ref<SceneObject>& root);
  friend void keep(const Ref<SceneObject>& object);

  template <class T>
  void collect(bool inactiveToo, std::vector<Ref<T>>& found) const;
  // To be called when this object or one above it was switched: first the whole subtree knows, then
  // the components hear of it.
  void refresh();
  void endSleep();
  void spread();
  void settle();
  void stopRoutines();
  void callDestroyed();
  void markTreeGone();
  void detach(Component& component);
  // Gives the object its place in the tree: below a parent, or as a root of a scene.
  void join(SceneObject* parent, int scene);
  void leave();
  ObjectList& siblings() const;

  SceneObject* parent_ = nullptr;
  ObjectList children_;
  std::vector<Ref<Component>> components_;
  Transform* transform_ = nullptr;
  std::string tag_;
  int scene_ = 0;  // the scene of a root object; 0 when it survives scene changes
  int place_ = 0;  // the object's index among its siblings
  uint8_t layer_ = 0;
  bool static_ = false;
  bool active_ = true;
  bool activeInHierarchy_ = false;
  bool asleep_ = false;  // the object's tree is being built, or it is being destroyed
  bool dying_ = false;
  bool listed_ = false;
};

template <class T>
Ref<T> SceneObject::get() const {
  for (const Ref<Component>& component : components_) {
    Component* alive = component.get();
    if (T* fits = alive ? fastCast<T>(*alive) : nullptr) return Ref<T>(fits);
  }
  return none;
}

template <class T>
std::vector<Ref<T>> SceneObject::all() const {
  std::vector<Ref<T>> found;
  for (const Ref<Component>& component : components_) {
    if (T* fits = dynamic_cast<T*>(component.get())) found.emplace_back(fits);
  }
  return found;
}

template <class T>
Ref<T> SceneObject::inChildren(bool inactiveToo) const {
  if (!inactiveToo && !activeInHierarchy_) return none;
  if (Ref<T> own = get<T>()) return own;
  for (const Ref<SceneObject>& child : children()) {
    if (Ref<T> below = child->inChildren<T>(inactiveToo)) return below;
  }
  return none;
}

template <class T>
std::vector<Ref<T>> SceneObject::allInChildren(bool inactiveToo) const {
  std::vector<Ref<T>> found;
  collect(inactiveToo, found);
  return found;
}

template <class T>
void SceneObject::collect(bool inactiveToo, std::vector<Ref<T>>& found) const {
  if (!inactiveToo && !activeInHierarchy_) return;
  for (const Ref<Component>& component : components_) {
    if (T* fits = dynamic_cast<T*>(component.get())) found.emplace_back(fits);
  }
  for (const Ref<SceneObject>& child : children()) child->collect(inactiveToo, found);
}

template <class T>
Ref<T> SceneObject::inParents(bool inactiveToo) const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (!inactiveToo && !object->activeInHierarchy_) continue;
    if (Ref<T> fits = object->get<T>()) return fits;
  }
  return none;
}

}  // namespace engine
