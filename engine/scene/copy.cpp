/*
 * Makes a new tree from a template or from a live one. Either way the tree then goes through
 * place(), which names it, hangs it below its parent and wakes it last, so that components wake
 * with their fields and surroundings complete. For a live tree, twins_ leads from the id of each
 * source entity to its copy.
 */
#include <unordered_map>

#include "engine/assets/late_references.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/base/types.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

// Copies a live tree: first all objects and components, then their stored fields, so that
// references that lie inside the tree point into the copy.
class TreeCopy {
 public:
  Ref<SceneObject> make(const Ref<SceneObject>& source) {
    Ref<SceneObject> root = add(source, none);
    Remap remap = [this](const Ref<Object>& old) { return twinOf(old); };
    for (const auto& [from, to] : components_) {
      guarded("copy of " + source->name(), [&, &from = from, &to = to] {
        Type::mustFind(typeid(*from)).copy(*from, *to, remap);
        awaitSameAssets(to, from);
      });
    }
    return root;
  }

 private:
  Ref<SceneObject> add(const Ref<SceneObject>& from, const Ref<SceneObject>& parent) {
    Ref<SceneObject> to = createAsleep(from->name(), parent);
    to->setActive(from->active());
    to->setLayer(from->layer());
    to->setTag(from->tag());
    to->setStatic(from->isStatic());
    to->transform()->copyPlace(*from->transform());
    twins_[from->id()] = to;
    twins_[from->transform()->id()] = to->transform();
    for (const Ref<Component>& component : from->components()) {
      // The new object already has a transform, which took over its place above.
      if (component != from->transform()) addComponent(component, *to);
    }
    for (const Ref<SceneObject>& child : from->children()) add(child, to);
    return to;
  }

  void addComponent(const Ref<Component>& from, SceneObject& object) {
    guarded("copy of " + from->name(), [&] {
      Ref<Component> to = refCast<Component>(Type::mustFind(typeid(*from)).make());
      // Set while the component has no object yet, so no callback runs.
      to->setEnabled(from->enabled());
      object.attach(to);
      // Reached only when making and attaching didn't throw; otherwise the component has no twin
      // and its fields aren't copied.
      twins_[from->id()] = to;
      components_.emplace_back(from, to);
    });
  }

  Ref<Object> twinOf(const Ref<Object>& old) const {
    Ref<Entity> entity = refCast<Entity>(old);
    auto twin = entity ? twins_.find(entity->id()) : twins_.end();
    // What has no twin is returned as it is, so a reference leading out of the tree stays on the
    // same object.
    return twin == twins_.end() ? old : twin->second;
  }

  std::unordered_map<int, Ref<Entity>> twins_;
  std::vector<std::pair<Ref<Component>, Ref<Component>>> components_;
};

Ref<SceneObject> place(const Ref<SceneObject>& made, const Ref<SceneObject>& parent,
                       bool keepWorld) {
  // The ending is added every time: a copy of "Tree(Clone)" is called "Tree(Clone)(Clone)".
  made->setName(made->name() + "(Clone)");
  if (parent) made->transform()->setParent(parent->transform(), keepWorld);
  wakeTree(made);
  return made;
}

}  // namespace

Ref<SceneObject> copy(const Ref<Template>& source, const Ref<SceneObject>& parent, bool keepWorld) {
  return source ? place(source->build(), parent, keepWorld) : none;
}

Ref<SceneObject> copy(const Ref<SceneObject>& source, const Ref<SceneObject>& parent,
                      bool keepWorld) {
  if (!source) return none;
  Ref<SceneObject> made = TreeCopy().make(source);
  // The copy was built without a parent, so it needs the source's world pose before place() sets
  // the new parent.
  if (keepWorld) made->transform()->copyWorldPose(*source->transform());
  return place(made, parent, keepWorld);
}

}  // namespace engine
