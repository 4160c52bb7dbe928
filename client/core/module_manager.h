#pragma once
#include "client/core/collections/index_obj.h"
#include "client/core/manager_base.h"

namespace client {

// What the module loop drives every frame.
class IModuel : public com::VORN::FastGeneric::IIndexObj {
 public:
  virtual void Start() = 0;
  virtual void End() = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;
  virtual void Tick(float deltaTime) = 0;
  virtual void Update() = 0;
  virtual void LateUpdate(float deltaTime) = 0;
  virtual void DebugGUI() = 0;
};

// A manager that can be registered with the module loop. Its End also ends the manager.
template <class T>
class ModuleManager : public ManagerBase<T>, public IModuel {
 public:
  int16_t index() const override {
    LUA_GET(index);
    return _index;
  }
  void index(int16_t slot) override {
    LUA_SET(index, slot);
    _index = slot;
  }

  void Start() override { LUA_METHOD(Start); }
  void End() override {
    LUA_METHOD(End);
    OnDestroy();
  }
  void Pause() override { LUA_METHOD(Pause); }
  void Resume() override { LUA_METHOD(Resume); }
  void Tick(float deltaTime) override {
    LUA_METHOD(Tick, deltaTime);
    ManagerBase<T>::Tick(deltaTime);
  }
  void Update() override {
    LUA_METHOD(Update);
    ManagerBase<T>::Update();
  }
  void LateUpdate(float deltaTime) override {
    LUA_METHOD(LateUpdate, deltaTime);
    ManagerBase<T>::LateUpdate(deltaTime);
  }
  void DebugGUI() override { LUA_METHOD(DebugGUI); }
  void OnDestroy() override {
    LUA_METHOD(OnDestroy);
    ManagerBase<T>::OnDestroy();
  }

  int16_t _index = -1;
  BOOST_DESCRIBE_CLASS(ModuleManager, (ManagerBase<T>, IModuel), (_index), (), ())
};

}  // namespace client
