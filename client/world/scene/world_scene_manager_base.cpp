/*
 * Keeps a scene's list of modules in step with the modules that Game runs. Registering notes a
 * module here before Game gets it, and removing strikes it off here before Game ends it, so
 * UnRegisterAllModule can end whatever is still listed, the newest first. A module stands in the
 * list once, at the place of its first registration.
 */
#include "client/world/scene/world_scene_manager_base.h"

#include <algorithm>

#include "client/shell/game.h"

namespace client {

void WorldSceneManagerBase::OnEnter() { LUA_METHOD(OnEnter); }
void WorldSceneManagerBase::OnExit() { LUA_METHOD(OnExit); }

void WorldSceneManagerBase::ReceiveMsg(int message, const Args& args) {
  LUA_METHOD(ReceiveMsg, message, args);
}

void WorldSceneManagerBase::RegisterModule(const Ref<IModuel>& model) {
  LUA_METHOD(RegisterModule, model);
  // Both must hold: a listed module with an index below 0 is registered again, and so is a module
  // that has an index but isn't listed yet.
  bool runs = model->index() >= 0 && std::ranges::count(modules_, model) > 0;
  if (runs) return;
  Remember(model);
  Game::Instance()->RegisterModuleAndRun(model);
}

void WorldSceneManagerBase::RegisterModuleInsert(const Ref<IModuel>& model,
                                                 const Ref<IModuel>& beInsertModule) {
  LUA_METHOD(RegisterModuleInsert, model, beInsertModule);
  Remember(model);
  Game::Instance()->RegisterModuleInsert(model, beInsertModule);
}

// Notes a module before it starts: one that can't start is registered all the same, and has to end.
void WorldSceneManagerBase::Remember(const Ref<IModuel>& model) {
  LUA_METHOD(Remember, model);
  if (std::ranges::find(modules_, model) == modules_.end()) modules_.push_back(model);
}

void WorldSceneManagerBase::UnRegisterModule(const Ref<IModuel>& model) {
  LUA_METHOD(UnRegisterModule, model);
  std::erase(modules_, model);
  Game::Instance()->UnRegisterModule(model);
}

void WorldSceneManagerBase::UnRegisterAllModule() {
  LUA_METHOD(UnRegisterAllModule);
  while (!modules_.empty()) {
    // This copy keeps a reference to the module after pop_back drops the list's own.
    Ref<IModuel> last = modules_.back();
    modules_.pop_back();
    Game::Instance()->UnRegisterModule(last);  // logs what fails
  }
}

}  // namespace client
