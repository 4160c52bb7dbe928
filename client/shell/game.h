#pragma once
#include "client/core/collections/fast_list.h"
#include "client/core/lua/value.h"
#include "client/core/module_manager.h"

namespace client {

// Runs the modules every frame, in the order of their slots. A module that fails is
// logged and runs again in the next frame; the others never notice.
class Game : public ManagerBase<Game> {
 public:
  // Registers a module and starts it, even if it is registered already. A slot that has
  // become free is filled first.
  void RegisterModuleAndRun(const Ref<IModuel>& module);
  // Puts a module ahead of another, which moves to the end.
  void RegisterModuleInsert(const Ref<IModuel>& module, const Ref<IModuel>& beInsertModule);
  // Ends a module and takes it out.
  void UnRegisterModule(const Ref<IModuel>& module);
  // Whether a module of exactly this class runs.
  bool IsRegisterModule(const ClassRef& type) const;
  bool bInPIE() const;  // whether no module is registered

  void Tick(float deltaTime) override;
  void Update() override;
  void LateUpdate(float deltaTime) override;
  void DebugGUI();
  // Ends all modules, the last one first.
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(Game, (ManagerBase<Game>), (), (), ())

 private:
  Ref<com::VORN::FastGeneric::FastList<IModuel>> moduleManager_ =
      New<com::VORN::FastGeneric::FastList<IModuel>>(0);
};

}  // namespace client
