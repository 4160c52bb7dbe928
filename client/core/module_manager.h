#pragma once
#include "client/core/collections/index_obj.h"
#include "client/core/manager_base.h"

namespace client {

// A part of the client that the module loop drives every frame.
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

// A manager that can be registered with the module loop. The module's End also ends the manager.
template <class T>
class ModuleManager : public ManagerBase<T>, public IModuel {
 public:
  int16_t index() const override;
  void index(int16_t slot) override;

  void Start() override;
  void End() override;
  void Pause() override;
  void Resume() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void LateUpdate(float deltaTime) override;
  void DebugGUI() override;
  void OnDestroy() override;

  int16_t _index = -1;
  BOOST_DESCRIBE_CLASS(ModuleManager, (ManagerBase<T>, IModuel), (_index), (), ())
};

}  // namespace client
