#pragma once
#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "engine/frame/operation.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {

class Template;

namespace detail {
// Every root object, in the order in which objects are found.
std::vector<Ref<SceneObject>> allRoots();
}  // namespace detail

// Makes an active object with nothing but a transform in the identity pose. Without a parent it
// becomes a root of the active scene.
Ref<SceneObject> createObject(const std::string& name, const Ref<SceneObject>& parent = none);

// Makes an object that sleeps, with everything that is put below it, until `wakeTree`. For
// trees that must stand before their components wake. A tree that is given up is destroyed like
// any other object.
Ref<SceneObject> createAsleep(const std::string& name, const Ref<SceneObject>& parent = none);
void wakeTree(const Ref<SceneObject>& root);

// Copies a whole tree with its stored fields, and names it "...(Clone)"; references that lie inside
// the tree point into the copy. It stands under the parent before it wakes. Its pose there is the
// source's own, unless it is to keep the source's place in the world. A copy of none is none.
Ref<SceneObject> copy(const Ref<Template>& source, const Ref<SceneObject>& parent = none,
                      bool keepWorld = false);
Ref<SceneObject> copy(const Ref<SceneObject>& source, const Ref<SceneObject>& parent = none,
                      bool keepWorld = false);

// Lets a root object and its subtree survive scene changes.
void keep(const Ref<SceneObject>& object);
// Makes an object that survives scene changes.
Ref<SceneObject> createKept(const std::string& name);

// Finds an object by "Name" or "Root/Child": the first active one, in the order in which scenes
// were opened, kept objects last, depth first; none when there is none.
enum class Finding { Active, AlsoHidden };
Ref<SceneObject> findObject(const std::string& path, Finding which = Finding::Active);
Ref<SceneObject> findByTag(const std::string& tag);
template <class T>
Ref<T> findComponent();
// All active components of this class, by id.
template <class T>
std::vector<Ref<T>> allComponents();

// The 32 layers of scene objects, by name. The built-in resource "layers.json" gives the names,
// {"Water": 4}; 0 is "Default".
class Layers {
 public:
  // The layer's number, or -1 when there is none of this name.
  static int number(const std::string& name);
  static int bit(int number);  // the layer's bit in a mask; 0 for -1
  static void setName(int number, const std::string& name);
};

enum class Opening { Add, Replace };

// A scene that is being opened; the result is its number. It stands at progress 0.9 until its
// activation is allowed, and is done when its objects are awake.
class SceneOpening : public Operation<int> {
 public:
  SceneOpening(int scene, Opening how);

  bool allowActivation = true;

 private:
  friend class Scenes;
  const int scene_;
  const Opening how_;
};

// Opens a scene by its name. None when the name is unknown.
Ref<SceneOpening> openScene(const std::string& name, Opening how);
// Opens a scene whose root objects the caller makes, as a `SceneSource` does: scenes may share a
// name, as the levels of two chapters may. The number of the new scene is the last one of
// `Scenes::all()`.
Ref<SceneOpening> openSceneFrom(const std::function<bool()>& make, const std::string& name,
                                Opening how);
// Opens a scene that replaces all others at the end of the frame, once however often it is asked
// for. False when the name is unknown.
bool openSceneNow(const std::string& name);

// A source of scenes: makes the root objects of the scene with this name with `createAsleep`, or
// answers false when it knows none. They become roots of the new scene and wake when it opens.
using SceneSource = std::function<bool(const std::string& name)>;

// All open scenes. Each is a number, 0 for none.
class Scenes {
 public:
  static void addSource(SceneSource source);

  static std::vector<int> all();
  static int find(const std::string& name);
  static std::string name(int scene);
  static bool loaded(int scene);
  static std::vector<Ref<SceneObject>> roots(int scene);
  static int active();
  static void setActive(int scene);  // throws for a scene that isn't open
  // Closes a scene at the end of the frame. The last scene stays, and the answer is false.
  static bool unload(const std::string& name);
  static bool unload(int scene);

  // Called after the scene's objects woke.
  static CallbackList<void(int scene, Opening how)>& onLoaded();

 private:
  friend class SceneObject;
  friend class Loop;
  friend Ref<SceneObject> createAsleep(const std::string& name, const Ref<SceneObject>& parent);
  friend Ref<SceneOpening> openScene(const std::string& name, Opening how);
  friend bool openSceneNow(const std::string& name);
  friend std::vector<Ref<SceneObject>> detail::allRoots();

  // The list of a scene's root objects; for 0 the objects that survive scene changes.
  static ObjectList& rootList(int scene);
  static bool fill(const std::string& name);
  static bool isNext(const std::string& name);  // whether this scene is about to replace all others
  static int open(SceneOpening& opening);
  static void close(int scene);

  // The frame loop calls these to open and close scenes: one before the destroyed objects end, the
  // other right after.
  static void beginChanges();
  static void finishChanges();
  static void reset();
};

template <class T>
Ref<T> findComponent() {
  for (const Ref<SceneObject>& root : detail::allRoots()) {
    if (Ref<T> found = root->inChildren<T>()) return found;
  }
  return none;
}

template <class T>
std::vector<Ref<T>> allComponents() {
  std::vector<Ref<T>> found;
  for (const Ref<SceneObject>& root : detail::allRoots()) {
    for (Ref<T>& one : root->allInChildren<T>()) found.push_back(std::move(one));
  }
  auto id = [](const Ref<T>& one) { return dynamic_cast<Entity*>(one.get())->id(); };
  std::sort(found.begin(), found.end(), [&](auto& a, auto& b) { return id(a) < id(b); });
  return found;
}

}  // namespace engine
