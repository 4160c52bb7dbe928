#pragma once
#include <vector>

#include "client/core/lua/value.h"
#include "client/core/module_manager.h"

namespace client {

// Leads one kind of world scene from entering to leaving it. The modules that a scene registers end
// with it, the last one first, so each entry builds them anew.
class WorldSceneManagerBase : public Object {
 public:
  virtual void OnEnter();
  virtual void OnExit();
  // Message 1: the blocks in view have their ground.
  virtual void ReceiveMsg(int message, const Args& args);

  // Starts a module, which runs from now on. One that was needed before its turn keeps what it has.
  void RegisterModule(const Ref<IModuel>& model);
  // Starts a module that runs ahead of another one, which isn't the scene's own.
  void RegisterModuleInsert(const Ref<IModuel>& model, const Ref<IModuel>& beInsertModule);
  void UnRegisterModule(const Ref<IModuel>& model);
  void UnRegisterAllModule();
  BOOST_DESCRIBE_CLASS(WorldSceneManagerBase, (Object), (), (), ())

 private:
  void Remember(const Ref<IModuel>& model);

  std::vector<Ref<IModuel>> modules_;  // modules that end with the scene, each once
};

}  // namespace client
