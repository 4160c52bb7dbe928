/*
 * Holds the tree of scene objects together and drives waking, switching and dying in it. A listed
 * object stands in one ObjectList, its parent's children or the roots of a scene, and remembers
 * its place there. A change of activity passes through the tree twice: spread notes who is active,
 * then settle lets the components catch up, so that their callbacks see a finished state. die does
 * the same, then calls the destroyed callbacks, takes the object out of its list and marks its
 * tree as gone. Callbacks may change the tree meanwhile, so loops that run them work on copies or
 * look anew.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/base/record.h"
#include "engine/base/types.h"
#include "engine/frame/routine.h"
#include "engine/scene/rectangles.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"

namespace engine {

void ObjectList::add(SceneObject& object) {
  // With 10 entries of which 6 are holes, the list shrinks to 4 and the new object gets place 4.
  // Waiting for that many holes keeps adding cheap.
  if (holes_ > static_cast<int>(items_.size()) / 2) closeHoles();
  object.place_ = static_cast<int>(items_.size());
  items_.emplace_back(&object);
}

// Taking an object out leaves a hole in the list, so that nobody has to move up and a loop over the
// list goes on undisturbed.
void ObjectList::remove(SceneObject& object) {
  items_[object.place_] = none;
  ++holes_;
}

void ObjectList::move(SceneObject& object, int index) {
  // Closing holes renumbers the objects, so place_ may only be read afterwards.
  if (holes_ > 0) closeHoles();
  int last = static_cast<int>(items_.size()) - 1;
  int from = object.place_, to = std::clamp(index, 0, last);
  auto begin = items_.begin();
  if (from < to) {
    // Moving A to 2 in A B C D gives B C A D; only the places from 0 to 2 have to be numbered
    // anew.
    std::rotate(begin + from, begin + from + 1, begin + to + 1);
  } else {
    std::rotate(begin + to, begin + from, begin + from + 1);
  }
  for (int i = std::min(from, to); i <= std::max(from, to); ++i) items_[i].evenIfGone()->place_ = i;
}

int ObjectList::indexOf(const SceneObject& object) const {
  // Until the holes are closed, place_ also counts entries in which nobody stands any more.
  if (holes_ > 0) closeHoles();
  return object.place_;
}

void ObjectList::closeHoles() const {
  // Only empty entries go. Objects already marked as gone but still listed stay and need a right
  // place_, too.
  std::erase_if(items_, [](const Ref<SceneObject>& item) { return !item.evenIfGone(); });
  holes_ = 0;
  int place = 0;
  for (const Ref<SceneObject>& item : items_) item.evenIfGone()->place_ = place++;
}

SceneObject::SceneObject(const std::string& name) {
  Entity::setName(name.empty() ? "Object" : name);
  Ref<Transform> transform = New<Transform>(*this);
  // components_ owns the transform as its first entry, on which settle relies; transform_ is a
  // plain pointer to it.
  transform_ = transform.get();
  components_.push_back(std::move(transform));
}

SceneObject::~SceneObject() {
  // Components and children may outlive the object when others hold them.
  for (const Ref<Component>& component : components_) component.evenIfGone()->object_ = nullptr;
  for (const Ref<SceneObject>& child : children()) child.evenIfGone()->parent_ = nullptr;
}

Ref<Transform> SceneObject::transform() const { return Ref<Transform>(transform_); }

Ref<Component> SceneObject::addComponent(const std::string& className) {
  const Type* type = Type::find(className);
  auto made = type ? refCast<Component>(type->make()) : none;
  // Reached for an unknown name and also for a class that isn't a component.
  if (!made) throw Error("There is no component class " + className);
  attach(made);
  return made;
}

Ref<Component> SceneObject::component(const std::string& className) const {
  // Transforms aren't made by name, so this class isn't registered.
  if (className == "Transform") return transform();
  // A component of exactly this class comes first, even if one of a derived class was added
  // earlier; the second loop accepts those.
  for (const Ref<Component>& component : components_) {
    const Type* type = Type::of(*component);
    if (type && (type->name == className || type->fullName == className)) return component;
  }
  const Type* base = Type::find(className);
  if (!base) return none;
  for (const Ref<Component>& component : components_) {
    const Type* type = Type::of(*component);
    if (type && type->below(base->index)) return component;
  }
  return none;
}

Ref<SceneObject> SceneObject::find(const std::string& path) { return findObject(path); }

void SceneObject::attach(const Ref<Component>& component) {
  requireMainThread();
  if (component->object_) throw Error("The component belongs to an object already");
  component->object_ = this;
  components_.push_back(component);
  // Settling may run the component's callbacks, so its object and the rectangle must be in place
  // before.
  if (component->canvasElement()) transform_->makeRect();
  component->settle();
}

void SceneObject::detach(Component& component) {
  // Erasing may drop the last reference to the component, so it can't be touched afterwards.
  component.object_ = nullptr;
  std::erase_if(components_, [&](auto& item) { return item.evenIfGone() == &component; });
}

void SceneObject::setActive(bool active) {
  requireMainThread();
  bool before = std::exchange(active_, active);
  refresh();
  // The parent is looked up after refresh, whose callbacks may have moved the object.
  if (active != before && parent_ && transform_->isRect()) {
    detail::childrenChanged(*parent_->transform_);
  }
}

void SceneObject::setLayer(int layer) {
  if (layer < 0 || layer > 31) throw Error("There is no layer " + std::to_string(layer));
  if (layer == layer_) return;
  layer_ = static_cast<uint8_t>(layer);
  // A callback may add or remove components, so the size is read anew each time and a reference
  // holds the current one. Children keep their own layers.
  for (size_t i = 0; i < components_.size(); ++i) {
    Ref<Component> component = components_[i];
    if (component) component->call("onLayer", &Component::onLayer);
  }
}

int SceneObject::scene() const {
  // Only the root's scene_ counts; the number in an object further down may be out of date.
  const SceneObject* root = this;
  while (root->parent_) root = root->parent_;
  return root->scene_;
}

void SceneObject::refresh() {
  // The whole subtree knows its new state before the first callback runs.
  spread();
  settle();
}

void SceneObject::endSleep() {
  // A dying object stays asleep, or waking a tree around it would switch it on again.
  asleep_ = dying_;
  for (const Ref<SceneObject>& child : children()) child->endSleep();
}

void SceneObject::spread() {
  bool wanted = active_ && !asleep_ && (!parent_ || parent_->activeInHierarchy_);
  if (wanted == activeInHierarchy_) return;
  activeInHierarchy_ = wanted;
  for (const Ref<SceneObject>& child : children()) child->spread();
}

void SceneObject::settle() {
  // A component's callback may add, remove and switch other components, so the first that still
  // needs something is looked for anew. The transform, always the first, never needs anything.
  auto unsettled = [](const Ref<Component>& component) {
    return !component.evenIfGone()->settled();
  };
  while (true) {
    auto next = std::find_if(components_.begin() + 1, components_.end(), unsettled);
    if (next == components_.end()) break;
    // This reference keeps the component alive if its own callback removes it.
    Ref<Component>(*next)->settle();
  }
  if (!activeInHierarchy_) stopRoutines();
  if (children().empty()) return;
  // Callbacks may destroy children or move them elsewhere, so the loop runs over a copy and checks
  // each child again.
  for (const Ref<SceneObject>& child : std::vector(children())) {
    // A child whose own switch is off was off before, too.
    if (child && child->parent_ == this && child->active_) child->settle();
  }
}

void SceneObject::stopRoutines() {
  stopAll(*this);
  for (size_t i = 0; i < components_.size(); ++i) stopAll(*components_[i].evenIfGone());
}

void SceneObject::callDestroyed() {
  dying_ = true;  // from here on nobody can move the object out of its tree
  if (components_.size() > 1) {
    for (const Ref<Component>& component : std::vector(components_)) {
      if (component) component->callDestroyed();
    }
  }
  if (children().empty()) return;
  for (const Ref<SceneObject>& child : std::vector(children())) {
    // A child that a callback has moved out of the tree by now is spared.
    if (child && child->parent_ == this) child->callDestroyed();
  }
}

void SceneObject::die() {
  if (std::exchange(dying_, true)) return;  // one of the object's own callbacks destroys it again
  asleep_ = true;
  refresh();
  unsigned before;
  do {  // goes on until no callback has moved anything more into the tree
    // The counter rises for moves anywhere in any tree, so an unrelated move merely costs another
    // round.
    before = detail::treeVersion;
    callDestroyed();
  } while (before != detail::treeVersion);
  if (gone()) return;  // a callback has destroyed the parent, and this object with it
  // The list gives up its reference to the object here, so the caller must hold one until die
  // returns.
  leave();
  markTreeGone();
}

void SceneObject::markTreeGone() {
  markGone();
  for (const Ref<Component>& component : components_) component.evenIfGone()->markGone();
  for (const Ref<SceneObject>& child : children()) child.evenIfGone()->markTreeGone();
}

ObjectList& SceneObject::siblings() const {
  // The answer depends on parent_ and scene_: leave has to ask before it clears the parent, and
  // join after it has set both.
  return parent_ ? parent_->children_ : Scenes::rootList(scene_);
}

void SceneObject::leave() {
  // A newly made object is in no list yet, so its first join has nothing to undo.
  if (!listed_) return;
  siblings().remove(*this);
  ++detail::treeVersion;
  if (parent_ && transform_->isRect()) detail::childrenChanged(*parent_->transform_);
  parent_ = nullptr;
  listed_ = false;
}

void SceneObject::join(SceneObject* parent, int scene) {
  // leave drops the list's reference, which may be the only one, before the new list takes its
  // own.
  Ref<SceneObject> keep(this);
  leave();
  parent_ = parent;
  scene_ = scene;
  siblings().add(*this);
  listed_ = true;
  if (parent_ && transform_->isRect()) detail::childrenChanged(*parent_->transform_);
}

REGISTER_TYPE(SceneObject);

}  // namespace engine
