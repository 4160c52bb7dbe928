// What managers have in common, compiled once for each: only the source file of a manager includes
// this header, and ends with the instantiation of the manager's bases.
#pragma once
#include "client/core/module_manager.h"
#include "client/core/singleton.h"

// Opens the body behind a class's `Instance`: Lua sees it, and replaces it, under that name.
#define LUA_INSTANCE(Class)                                                           \
  LUA_LINE(StaticGet, 1, "Instance", Class, &Class::FindInstance)                     \
  if (LuaRecord::isReplaced() && ::client::lua::mayEnter(LuaRecord::record, nullptr)) \
      [[unlikely]] {                                                                  \
    return LuaRecord::replaced(nullptr, {});                                          \
  }                                                                                   \
  place_.replacement = &LuaRecord::record.replacement

namespace client {

// Removes the event listeners of an object that ends (event_manager.cpp).
void ForgetListeners(const Ref<Object>& owner);

template <class T>
struct BodiesOf<ManagerBase<T>> {};
template <class T>
struct BodiesOf<Singleton<T>> {};

// Methods of ManagerBase

template <class T>
SingletonPlace<T> ManagerBase<T>::place_;

template <class T>
Ref<T> ManagerBase<T>::FindInstance() {
  LUA_INSTANCE(ManagerBase);
  if (!place_.object) {
    place_.object = New<T>();
    Singletons::Remember([] { place_.object = none; });
  }
  return place_.object;
}

template <class T>
Ref<T> ManagerBase<T>::InstanceIfAlive() {
  LUA_STATIC(ManagerBase, InstanceIfAlive);
  return place_.object;
}

template <class T>
void ManagerBase<T>::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
}

template <class T>
void ManagerBase<T>::Update() {
  LUA_METHOD(Update);
}

template <class T>
void ManagerBase<T>::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
}

template <class T>
void ManagerBase<T>::OnDestroy() {
  LUA_METHOD(OnDestroy);
  struct Forget {  // forgets the manager also when its end fails
    ~Forget() { engine::keepForFrame(std::exchange(place_.object, none)); }
  } forget;
  Ref<ManagerBase> keep(this);
  ForgetListeners(keep);
  Destroy();
}

template <class T>
void ManagerBase<T>::Destroy() {
  LUA_METHOD(Destroy);
}

template <class T>
void ManagerBase<T>::Dispose() {
  LUA_METHOD(Dispose);
  OnDestroy();
}

// Methods of ModuleManager

template <class T>
int16_t ModuleManager<T>::index() const {
  LUA_GET(index, _index);
}
template <class T>
void ModuleManager<T>::index(int16_t slot) {
  LUA_SET(index, slot);
  _index = slot;
}

template <class T>
void ModuleManager<T>::Start() {
  LUA_METHOD(Start);
}

template <class T>
void ModuleManager<T>::End() {
  LUA_METHOD(End);
  OnDestroy();
}

template <class T>
void ModuleManager<T>::Pause() {
  LUA_METHOD(Pause);
}

template <class T>
void ModuleManager<T>::Resume() {
  LUA_METHOD(Resume);
}

template <class T>
void ModuleManager<T>::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ManagerBase<T>::Tick(deltaTime);
}

template <class T>
void ModuleManager<T>::Update() {
  LUA_METHOD(Update);
  ManagerBase<T>::Update();
}

template <class T>
void ModuleManager<T>::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  ManagerBase<T>::LateUpdate(deltaTime);
}

template <class T>
void ModuleManager<T>::DebugGUI() {
  LUA_METHOD(DebugGUI);
}

template <class T>
void ModuleManager<T>::OnDestroy() {
  LUA_METHOD(OnDestroy);
  ManagerBase<T>::OnDestroy();
}

// Methods of Singleton

template <class T>
SingletonPlace<T> Singleton<T>::place_;

template <class T>
Ref<T> Singleton<T>::FindInstance() {
  LUA_INSTANCE(Singleton);
  if (!place_.object) {
    place_.object = New<T>();
    Singletons::Remember([] { place_.object = none; });
  }
  return place_.object;
}

}  // namespace client
