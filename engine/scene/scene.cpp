/*
 * Keeps the scenes with their root objects, finds objects in them, names the layers, and opens and
 * closes scenes in steps. Opening has the objects made at once, in a scene that isn't loaded yet,
 * and queues a SceneOpening. beginChanges works through that queue and marks the scenes that must
 * go as closing, finishChanges erases these, and open wakes the objects of a new scene. All steps
 * share the one World, where 0 stands for the kept objects and scene numbers grow until reset, so
 * that the map's order is the order of opening.
 */
#include "engine/scene/scene.h"

#include <map>

#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace engine {
namespace {

struct OpenScene {
  std::string name;
  ObjectList roots;
  bool loaded = false;
  bool closing = false;  // the scene's objects are being destroyed
};

struct World {
  // Scene 1 is there from the start, so that objects always have an active scene to join; the
  // first scene opened gets number 2.
  std::map<int, OpenScene> scenes{{1, {.name = "", .roots = {}, .loaded = true}}};
  ObjectList kept;
  int lastNumber = 1;
  int active = 1;
  int filling = 0;  // the scene whose objects are being made
  std::vector<Ref<SceneOpening>> openings;
  CallbackList<void(int, Opening)> loaded;
  std::array<std::string, 32> layers{"Default"};
  bool layersRead = false;
};

World& world() {
  static auto* one = new World;
  return *one;
}

std::vector<SceneSource>& sources() {
  static auto* all = new std::vector<SceneSource>;
  return *all;
}

OpenScene* findScene(int number) {
  auto found = world().scenes.find(number);
  return found == world().scenes.end() ? nullptr : &found->second;
}

bool counts(const SceneObject& object, Finding which) {
  return which == Finding::AlsoHidden || object.activeInHierarchy();
}

// The first object of a tree that fits, depth first.
template <class Fits>
Ref<SceneObject> findBelow(const Ref<SceneObject>& object, Finding which, const Fits& fits) {
  // A hidden object rules out its whole subtree, since nothing below it can be active.
  if (!counts(*object, which)) return none;
  if (Ref<SceneObject> found = fits(object)) return found;
  for (const Ref<SceneObject>& child : object->children()) {
    if (Ref<SceneObject> found = findBelow(child, which, fits)) return found;
  }
  return none;
}

template <class Fits>
Ref<SceneObject> findFirst(Finding which, const Fits& fits) {
  for (const Ref<SceneObject>& root : detail::allRoots()) {
    if (Ref<SceneObject> found = findBelow(root, which, fits)) return found;
  }
  return none;
}

}  // namespace

Ref<SceneObject> createObject(const std::string& name, const Ref<SceneObject>& parent) {
  Ref<SceneObject> object = createAsleep(name, parent);
  wakeTree(object);
  return object;
}

Ref<SceneObject> createAsleep(const std::string& name, const Ref<SceneObject>& parent) {
  requireMainThread();
  Ref<SceneObject> object = New<SceneObject>(name);
  object->asleep_ = true;
  // While a scene is being filled, new roots belong to it and not to the active one. Below a
  // parent the number has no effect, since only a root's number is asked for.
  object->join(parent.get(), world().filling ? world().filling : world().active);
  return object;
}

void wakeTree(const Ref<SceneObject>& root) {
  // Sleep has to end first, since refresh works out from it who is active.
  root->endSleep();
  root->refresh();
}

void keep(const Ref<SceneObject>& object) {
  if (object->parent()) {
    Log::warning("\"" + object->name() + "\" has a parent and can't be kept on its own");
    return;
  }
  // Number 0 picks the list of kept objects, which no closing scene touches.
  object->join(nullptr, 0);
}

Ref<SceneObject> createKept(const std::string& name) {
  Ref<SceneObject> object = createObject(name);
  keep(object);
  return object;
}

Ref<SceneObject> findObject(const std::string& path, Finding which) {
  size_t end = path.find('/');
  std::string first = path.substr(0, end);
  return findFirst(which, [&](const Ref<SceneObject>& object) -> Ref<SceneObject> {
    // For "Root/Child/Leaf" this looks for "Root" at any depth and asks its transform for
    // "Child/Leaf". Where that leads nowhere, the search goes on to the next object named "Root".
    if (object->ownName() != first) return none;
    if (end == std::string::npos) return object;
    Ref<Transform> below = object->transform()->find(path.substr(end + 1));
    return below && counts(*below->object(), which) ? below->object() : none;
  });
}

Ref<SceneObject> findByTag(const std::string& tag) {
  return findFirst(Finding::Active, [&](const Ref<SceneObject>& object) -> Ref<SceneObject> {
    return object->tag() == tag ? object : none;
  });
}

std::vector<Ref<SceneObject>> detail::allRoots() {
  std::vector<Ref<SceneObject>> roots;
  for (auto& [number, scene] : world().scenes) {
    roots.insert(roots.end(), scene.roots.items().begin(), scene.roots.items().end());
  }
  roots.insert(roots.end(), world().kept.items().begin(), world().kept.items().end());
  return roots;
}

// Layers of scene objects

namespace {

std::array<std::string, 32>& layerNames() {
  World& here = world();
  // The flag is set before reading, so a missing or broken file isn't tried again.
  if (std::exchange(here.layersRead, true)) return here.layers;
  if (auto file = Builtin::load<TextAsset>("layers.json")) {
    guarded("layers.json", [&] {
      JsonDocument table = parseJson(file->text());
      if (!table.IsObject()) throw BadJson("it holds no layers");
      for (const auto& layer : table.GetObject()) {
        if (!layer.value.IsUint()) throw BadJson("a layer needs a number");
        // Numbers above 31 make `at` throw, which ends the reading; names set before that stay.
        here.layers.at(layer.value.GetUint()) = layer.name.GetString();
      }
    });
  }
  return here.layers;
}

}  // namespace

int Layers::number(const std::string& name) {
  auto& names = layerNames();
  auto found = std::find(names.begin(), names.end(), name);
  // Layers without a name hold an empty string, so an empty name would find the first of them.
  return found == names.end() || name.empty() ? -1 : static_cast<int>(found - names.begin());
}

int Layers::bit(int number) {
  // Layer 4 gives 16. Layer 31 takes the sign bit, which is why the shifted 1 is unsigned.
  return number < 0 || number > 31 ? 0 : static_cast<int>(1u << number);
}

// layerNames reads the file first, so it can't overwrite the new name later.
void Layers::setName(int number, const std::string& name) { layerNames().at(number) = name; }

// How scenes open

SceneOpening::SceneOpening(int scene, Opening how) : scene_(scene), how_(how) { setProgress(0.9f); }

Ref<SceneOpening> openScene(const std::string& name, Opening how) {
  return openSceneFrom([&] { return Scenes::fill(name); }, name, how);
}

Ref<SceneOpening> openSceneFrom(const std::function<bool()>& make, const std::string& name,
                                Opening how) {
  requireMainThread();
  World& here = world();
  int number = ++here.lastNumber;
  here.scenes[number].name = name;
  // The former value comes back after make, since this call may itself come from a source that is
  // filling another scene.
  int outer = std::exchange(here.filling, number);
  bool known = false;
  guarded("scene " + name, [&] { known = make(); });
  here.filling = outer;
  if (!known) {
    // known is also false when make fails halfway, so whatever it made until then goes, too. The
    // loop runs over a copy, since destroying changes the list of roots.
    for (const Ref<SceneObject>& root : Scenes::roots(number)) destroyNow(root);
    here.scenes.erase(number);
    return none;
  }
  return here.openings.emplace_back(New<SceneOpening>(number, how));
}

bool openSceneNow(const std::string& name) {
  // A second request for the same scene finds the first one still queued and adds nothing.
  if (Scenes::isNext(name) || openScene(name, Opening::Replace)) return true;
  Log::error("There is no scene " + name + ": it is in no open bundle, and not in " +
             device().packageFolder + "/resources/scenes");
  return false;
}

bool Scenes::isNext(const std::string& name) {
  if (world().openings.empty()) return false;
  // Only the last opening counts, since one queued behind it would still change which scenes are
  // open in the end.
  const SceneOpening& last = *world().openings.back();
  return last.how_ == Opening::Replace && last.allowActivation && !last.cancelled() &&
         Scenes::name(last.scene_) == name;
}

void Scenes::addSource(SceneSource source) { sources().push_back(std::move(source)); }

bool Scenes::fill(const std::string& name) {
  bool known = false;
  for (const SceneSource& source : sources()) {
    bool well = guarded("scene " + name, [&] { known = source(name); });
    // A source that failed may have made some objects already, so no other source adds its own to
    // them. The answer is false then, and openSceneFrom clears them away.
    if (known || !well) break;
  }
  return known;
}

void Scenes::beginChanges() {
  World& here = world();
  auto& openings = here.openings;
  bool othersOpen = false;
  for (size_t i = 0; i < openings.size();) {
    Ref<SceneOpening> next = openings[i];
    // A scene that replaces all others waits a frame, so that it replaces scenes that were
    // just added, too.
    if (next->how_ == Opening::Replace && othersOpen) return;
    // The scene of a cancelled opening never gets loaded, but its objects exist and have to go;
    // finishChanges then erases it.
    if (next->cancelled()) close(next->scene_);
    if (!next->cancelled() && !next->allowActivation) {
      // An opening that isn't allowed yet keeps its place and lets those behind it pass.
      ++i;
      continue;
    }
    // The next opening moves up into this place, so i stays. The local reference keeps the opening
    // alive once the queue has given it up.
    openings.erase(openings.begin() + i);
    if (next->cancelled()) continue;
    next->finish([opening = next.get()] { return open(*opening); });
    if (next->how_ == Opening::Add) {
      othersOpen = true;
      continue;
    }
    // Objects that dying components make join the new scene.
    here.active = next->scene_;
    for (auto& [number, scene] : here.scenes) {
      // Scenes whose openings still wait in the queue aren't loaded, and so they stay.
      if (scene.loaded) close(number);
    }
    return;  // the next opening has its turn when this scene is open
  }
}

void Scenes::close(int number) {
  // The scene must exist. It is only marked here and stays in the map until finishChanges, since
  // its objects still need it while they end.
  OpenScene& scene = *findScene(number);
  scene.closing = true;
  for (const Ref<SceneObject>& root : scene.roots.items()) destroy(root);
}

void Scenes::finishChanges() {
  World& here = world();
  // all gives a copy of the numbers, which the loop needs because it erases scenes from the map.
  for (int number : all()) {
    if (!findScene(number)->closing) continue;
    // Dying components may have saved an object by moving it out of its tree: it joins
    // the active scene.
    for (const Ref<SceneObject>& rescued : roots(number)) rescued->join(nullptr, here.active);
    here.scenes.erase(number);
  }
}

int Scenes::open(SceneOpening& opening) {
  int number = opening.scene_;
  if (opening.how_ == Opening::Replace) Time::restartLevel();
  findScene(number)->loaded = true;
  std::vector<Ref<SceneObject>> objects = roots(number);
  // All trees become active before the first callback runs, so a callback in the first tree
  // already finds the active objects of the last.
  for (const Ref<SceneObject>& root : objects) {
    root->endSleep();
    root->spread();
  }
  for (const Ref<SceneObject>& root : objects) {
    // A callback in an earlier tree may have destroyed this root.
    if (root) root->settle();
  }
  guarded("scene loaded", [&] { world().loaded(number, opening.how_); });
  return number;
}

// Questions about open scenes

std::vector<int> Scenes::all() {
  std::vector<int> numbers;
  for (auto& [number, scene] : world().scenes) numbers.push_back(number);
  return numbers;
}

int Scenes::find(const std::string& name) {
  // Of several scenes with this name, the one opened first is found, even when it isn't loaded
  // yet.
  for (auto& [number, scene] : world().scenes) {
    if (scene.name == name) return number;
  }
  return 0;
}

std::string Scenes::name(int scene) {
  OpenScene* found = findScene(scene);
  return found ? found->name : "";
}

bool Scenes::loaded(int scene) {
  OpenScene* found = findScene(scene);
  return found && found->loaded;
}

std::vector<Ref<SceneObject>> Scenes::roots(int scene) {
  OpenScene* found = findScene(scene);
  return found ? found->roots.items() : std::vector<Ref<SceneObject>>();
}

ObjectList& Scenes::rootList(int scene) {
  // Throws std::out_of_range for a number that no scene has.
  return scene == 0 ? world().kept : world().scenes.at(scene).roots;
}

int Scenes::active() { return world().active; }

void Scenes::setActive(int scene) {
  if (!loaded(scene) || findScene(scene)->closing) {
    throw Error("Scene " + std::to_string(scene) + " is not open");
  }
  world().active = scene;
}

// An unknown name becomes scene 0, which is never loaded, so the answer is false.
bool Scenes::unload(const std::string& name) { return unload(find(name)); }

bool Scenes::unload(int scene) {
  World& here = world();
  auto stays = [&](int number) {
    return number != scene && loaded(number) && !findScene(number)->closing;
  };
  std::vector<int> others = all();
  auto other = std::ranges::find_if(others, stays);
  // Another scene must be loaded and not closing. With scene 1 open and scene 2 still waiting for
  // its activation, unload(1) answers false.
  if (!loaded(scene) || other == others.end()) return false;
  if (here.active == scene) here.active = *other;
  close(scene);
  return true;
}

CallbackList<void(int, Opening)>& Scenes::onLoaded() { return world().loaded; }

// Starts over with one empty scene 1, and layer names are read again when next needed. The scene
// sources lie outside World and stay.
void Scenes::reset() { world() = World(); }

}  // namespace engine
