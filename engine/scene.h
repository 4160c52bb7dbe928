#pragma once
#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene_object.h"
#include "engine/transform.h"

namespace engine {

// Active, with nothing but a transform in the identity pose. Without a parent it becomes a root of
// the active scene.
Ref<SceneObject> createObject(const std::string& name, const Ref<SceneObject>& parent = none);

// For trees that must stand before their components wake: everything below an object made asleep
// sleeps too, until `wakeTree`. A tree that is given up is destroyed like any other object.
Ref<SceneObject> createAsleep(const std::string& name, const Ref<SceneObject>& parent = none);
void wakeTree(const Ref<SceneObject>& root);

// A root object and its subtree survive scene changes.
void keep(const Ref<SceneObject>& object);

// "Name" or "Root/Child": the first active one, scenes in order of opening, kept objects last,
// depth first; none when missing.
Ref<SceneObject> findObject(const std::string& path);
Ref<SceneObject> findByTag(const std::string& tag);
template <class T>
Ref<T> findComponent();
// All active ones, by id.
template <class T>
std::vector<Ref<T>> allComponents();

// Names of the 32 layers. The table is project data; 0 is "Default".
class Layers {
 public:
  static int number(const std::string& name);  // -1 when unknown
  static std::string name(int number);
  static int bit(int number);  // 0 for -1
  static void setName(int number, const std::string& name);
};

enum class Opening { Add, Replace };

// A scene on its way. It stands at progress 0.9 until its activation is allowed, and is done when
// its objects are awake.
class SceneOpening : public Object {
 public:
  bool done() const { return done_; }
  float progress() const { return done_ ? 1.0f : 0.9f; }
  int scene() const { return scene_; }
  bool allowActivation = true;

 private:
  friend class Scenes;
  int scene_ = 0;
  bool done_ = false;
};

// None when the name is unknown.
Ref<SceneOpening> openScene(const std::string& name, Opening how);
// Replaces all others at the end of the frame; false when the name is unknown.
bool openSceneNow(const std::string& name);

// Knows scenes by name: makes the root objects of the one asked for with `createAsleep`, or answers
// false. They become roots of the new scene and wake when it opens.
using SceneSource = std::function<bool(const std::string& name)>;

// The open scenes. Each is a number, 0 for none.
class Scenes {
 public:
  static void addSource(SceneSource source);

  static std::vector<int> all();
  static int find(const std::string& name);
  static std::string name(int scene);
  static bool loaded(int scene);
  static std::vector<Ref<SceneObject>> roots(int scene);
  static int active();
  static void setActive(int scene);  // throws for a closed one
  static bool unload(const std::string& name);

  static CallbackList<void(int scene, Opening how)>& onLoaded();  // after its objects woke
  static CallbackList<void(int scene)>& onUnloaded();
};

namespace detail {
// Every root object, in the order in which objects are found.
std::vector<Ref<SceneObject>> allRoots();
}  // namespace detail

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
