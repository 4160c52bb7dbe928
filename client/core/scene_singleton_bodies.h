// The methods that scene singletons have in common. Only the source file of such a singleton
// includes this header.
#pragma once
#include "client/core/scene_singleton.h"
#include "engine/scene/scene.h"

namespace client {

template <class T>
struct BodiesOf<SceneSingleton<T>> {};

template <class T>
Weak<T> SceneSingleton<T>::instance_;

template <class T>
Ref<T> SceneSingleton<T>::Instance() {
  LUA_STATIC_GET(SceneSingleton, Instance);
  if (Ref<T> present = instance_) return present;
  instance_ = engine::findComponent<T>();
  if (!instance_) Build();
  return instance_;
}

template <class T>
Ref<T> SceneSingleton<T>::InstanceIfAlive() {
  LUA_STATIC(SceneSingleton, InstanceIfAlive);
  return instance_;
}

template <class T>
void SceneSingleton<T>::Startup() {
  LUA_METHOD(Startup);
}

template <class T>
void SceneSingleton<T>::Init() {
  LUA_METHOD(Init);
}

template <class T>
void SceneSingleton<T>::Dispose() {
  LUA_METHOD(Dispose);
}

template <class T>
void SceneSingleton<T>::DestroySelf() {
  LUA_METHOD(DestroySelf);
  Dispose();
  instance_ = none;
  engine::destroyNow(object());  // destroyed at once, so that the next `Instance` is another object
}

template <class T>
void SceneSingleton<T>::wake() {
  LUA_METHOD(wake);
  if (!instance_) instance_ = Weak<T>(static_cast<T*>(this));
  engine::keep(object());
  Init();
}

template <class T>
void SceneSingleton<T>::Build() {
  LUA_STATIC(SceneSingleton, Build);
  std::string name = engine::typeName(typeid(T));
  Ref<engine::SceneObject> own = engine::createObject(name.substr(name.rfind(':') + 1));
  instance_ = own->add<T>();
  Ref<engine::SceneObject> boot = engine::findObject("Boot");
  if (!boot) boot = engine::createKept("Boot");
  own->transform()->setParent(boot->transform());
}

}  // namespace client
