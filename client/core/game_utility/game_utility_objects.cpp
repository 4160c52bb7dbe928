/*
 * Creates, copies, clears and hides scene objects. Copies of live objects and of templates take
 * the same path through one helper, which puts them under a parent and resets their placement.
 * Hiding works through layers: a whole tree is moved to another layer, and nothing in it is
 * switched off or destroyed.
 */
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Transform;

namespace {

// Copies an object or a template and places the copy exactly on its parent, dropping the offset,
// scale and rotation that the source had. An empty name keeps the one that the copy came with, and
// without a parent the copy is made under none.
template <class Source>
Ref<Transform> PutCopy(const Source& source, const Ref<Transform>& parent,
                       const std::string& name) {
  Ref<SceneObject> made = engine::copy(source, parent ? parent->object() : none);
  if (!name.empty()) made->setName(name);
  Ref<Transform> place = made->transform();
  place->setLocalPosition({});
  place->setLocalScale(engine::Vec3::one);
  place->setLocalRotation(engine::Quat::identity);
  return place;
}

}  // namespace

Ref<Transform> GameUtility::InstanceNodeObject(const Ref<Transform>& parent,
                                               const std::string& name) {
  LUA_STATIC(GameUtility, InstanceNodeObject, parent, name);
  Ref<Transform> made = engine::createObject(name)->transform();
  made->setParent(parent);
  // The local values are set once the parent is in place, because they are relative to it. The
  // rotation is set through setRotation, not through setLocalRotation as in PutCopy.
  made->setLocalPosition({});
  made->setLocalScale(engine::Vec3::one);
  made->setRotation(engine::Quat::identity);
  return made;
}

Ref<Transform> GameUtility::InstanceNodeObject(const Ref<SceneObject>& go,
                                               const Ref<Transform>& parent,
                                               const std::string& name) {
  LUA_STATIC_N(2, GameUtility, InstanceNodeObject, go, parent, name);
  return PutCopy(go, parent, name);
}
Ref<Transform> GameUtility::InstanceNodeObject(const Ref<engine::Template>& go,
                                               const Ref<Transform>& parent,
                                               const std::string& name) {
  LUA_STATIC_N(3, GameUtility, InstanceNodeObject, go, parent, name);
  return PutCopy(go, parent, name);
}

// Without a root the object is made with no parent. Its placement is left as createObject sets it.
Ref<SceneObject> GameUtility::CreatePrimitiveLocalObj(const std::string& name,
                                                      const Ref<Transform>& root) {
  LUA_STATIC(GameUtility, CreatePrimitiveLocalObj, name, root);
  return engine::createObject(name, root ? root->object() : none);
}

// Hands the direct children to destroy, while the root itself stays. The root must exist.
void GameUtility::DestroryAllChild(const Ref<Transform>& root) {
  LUA_STATIC(GameUtility, DestroryAllChild, root);
  for (const auto& child : root->object()->children()) engine::destroy(child);
}

// Goes down the tree by calling itself, and overwrites the layer of each object on the way. The
// former layers aren't kept anywhere.
void GameUtility::SetAllLayer(const Ref<SceneObject>& root, int layer) {
  LUA_STATIC(GameUtility, SetAllLayer, root, layer);
  if (!root) return;
  root->setLayer(layer);
  for (const auto& child : root->children()) SetAllLayer(child, layer);
}

void GameUtility::SetVisible(const Ref<SceneObject>& go, bool visible) {
  LUA_STATIC(GameUtility, SetVisible, go, visible);
  // Showing puts the whole tree on layer 0, whatever layers its objects had before they were
  // hidden.
  SetAllLayer(go, visible ? 0 : engine::Layers::number(GameDefine::INVISIBLE_LAYER));
}

}  // namespace client
