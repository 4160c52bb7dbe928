/*
 * Keeps a stack of empty scene objects for reuse, with a set of their ids beside it to detect
 * double returns. `Spawn` takes from the end of the stack and refills it when it runs low; `Close`
 * resets an object and puts it back. Objects enter both containers through `Keep`, so a change to
 * one must be matched in the other.
 */
#include "client/core/pools/node_object_manager.h"

#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;

void NodeObjectManager::Preload(int count) {
  LUA_METHOD(Preload, count);
  // The old stock goes first, so exactly `count` objects remain, or none for 0 and less.
  Clear();
  CreateEmtpyNodeObject(count);
}

Ref<SceneObject> NodeObjectManager::Spawn() {
  LUA_METHOD(Spawn);
  // With 19 objects left, 80 more are made and one is handed out, which leaves 98.
  if (unUsePool_.size() < Threshold) ResizePool();
  // The rules may have replaced `ResizePool`, and left the stock empty.
  if (unUsePool_.empty()) return none;
  Ref<SceneObject> object = unUsePool_.back();
  unUsePool_.pop_back();
  // The stock holds weak references, so an object destroyed elsewhere meanwhile reads as none
  // here, and a new one stands in for it.
  if (!object) {
    Logger::LogError("NodeObjectManage.Spawn find some nodeobject is null, will renew");
    object = engine::createObject("");
  }
  if (!unUseGoHashSet_.erase(object->id())) {
    Logger::LogWarning("NodeObjectManager.Spawn error hashset don't contain the go");
  }
  return object;
}

void NodeObjectManager::Close(const Ref<SceneObject>& object) {
  LUA_METHOD(Close, object);
  // Kept twice, one object would be handed to two callers.
  if (unUseGoHashSet_.contains(object->id())) {
    Logger::LogWarning("NodeObjectManager.Close error hashset already contain the go");
    return;
  }
  // The transform itself counts as one component, so a bare object has a size of 1.
  if (!object->children().empty() || object->components().size() > 1) {
    engine::destroy(object);
    return;
  }
  Keep(object);
  object->setActive(true);
  object->setLayer(engine::Layers::number(GameDefine::DEFAULT));
  Ref<engine::Transform> place = object->transform();
  place->setParent(none);  // the parent may be destroyed before the object is used again
  place->setPosition(GameDefine::InvalidatePosition);
  place->setRotation(engine::Quat::identity);
  // Set after the parent is gone, so the local scale is the object's whole scale.
  place->setLocalScale(engine::Vec3::one);
}

void NodeObjectManager::Clear() {
  LUA_METHOD(Clear);
  for (const Weak<SceneObject>& object : unUsePool_) engine::destroy(object.lock());
  unUsePool_.clear();
  unUseGoHashSet_.clear();
}

void NodeObjectManager::Destroy() {
  LUA_METHOD(Destroy);
  Clear();
}

void NodeObjectManager::ResizePool() {
  LUA_METHOD(ResizePool);
  CreateEmtpyNodeObject(80);
}

void NodeObjectManager::CreateEmtpyNodeObject(int count) {
  LUA_METHOD(CreateEmtpyNodeObject, count);
  for (; count > 0; --count) Keep(engine::createObject(""));
}

void NodeObjectManager::Keep(const Ref<SceneObject>& object) {
  LUA_METHOD(Keep, object);
  unUseGoHashSet_.insert(object->id());
  unUsePool_.push_back(object);
}

}  // namespace client

template class client::ManagerBase<client::NodeObjectManager>;
