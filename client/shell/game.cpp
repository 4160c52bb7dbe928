#include "client/shell/game.h"

#include "client/core/manager_bodies.h"
#include "engine/base/turn.h"

namespace client {
namespace {

using Modules = com::VORN::FastGeneric::FastList<IModuel>;

// Takes a module out, unless its own End has done that already.
void Remove(Modules& modules, const Ref<IModuel>& module) {
  if (modules.Contains(module)) modules.Remove(module);
}

// Gives each module its turn. What the rules hear of it comes at the turn's end.
template <class Turn>
void ForEach(Modules& modules, Turn turn) {
  modules.ForEach([&](IModuel& module) {
    engine::OwnTurn own;
    turn(module);
  });
}

}  // namespace

void Game::RegisterModuleAndRun(const Ref<IModuel>& module) {
  LUA_METHOD(RegisterModuleAndRun, module);
  moduleManager_->Add(module);
  module->Start();
}

void Game::RegisterModuleInsert(const Ref<IModuel>& module, const Ref<IModuel>& beInsertModule) {
  LUA_METHOD(RegisterModuleInsert, module, beInsertModule);
  if (moduleManager_->Contains(beInsertModule)) moduleManager_->Remove(beInsertModule);
  moduleManager_->Add(module);
  moduleManager_->Tight();  // moves an empty slot behind all others
  moduleManager_->Add(beInsertModule);
  module->Start();
}

void Game::UnRegisterModule(const Ref<IModuel>& module) {
  LUA_METHOD(UnRegisterModule, module);
  if (!module || !moduleManager_->Contains(module)) return;
  GuardedCall(*module, [](IModuel& ending) {
    engine::OwnTurn own;  // the rules hear of it while the next modules are still there
    ending.End();
  });
  Remove(*moduleManager_, module);
  moduleManager_->Tight();
}

bool Game::IsRegisterModule(const ClassRef& type) const {
  LUA_METHOD(IsRegisterModule, type);
  std::string name = type.Name();
  for (int slot = moduleManager_->ArrayCount(); slot-- > 0;) {
    Ref<IModuel> module = moduleManager_->Item(slot);
    if (module && lua::nameInLua(engine::typeName(typeid(*module))) == name) return true;
  }
  return false;
}

bool Game::bInPIE() const {
  LUA_METHOD(bInPIE);
  return moduleManager_->Count() == 0;
}

void Game::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ForEach(*moduleManager_, [=](IModuel& module) { module.Tick(deltaTime); });
}

void Game::Update() {
  LUA_METHOD(Update);
  ForEach(*moduleManager_, [](IModuel& module) { module.Update(); });
}

void Game::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  ForEach(*moduleManager_, [=](IModuel& module) { module.LateUpdate(deltaTime); });
}

void Game::DebugGUI() {
  LUA_METHOD(DebugGUI);
  moduleManager_->ForEach([](IModuel& module) { module.DebugGUI(); });
}

void Game::Destroy() {
  LUA_METHOD(Destroy);
  while (moduleManager_->Count() > 0) {  // the end of one module may need another again
    for (int slot = moduleManager_->ArrayCount(); slot-- > 0;) {
      Ref<IModuel> module = moduleManager_->Item(slot);
      if (!module) continue;
      // A failure doesn't keep the other modules from their end, in which they save.
      GuardedCall(*module, [](IModuel& last) { last.End(); });
      Remove(*moduleManager_, module);
    }
  }
  moduleManager_->Clear();
}

}  // namespace client

template class client::ManagerBase<client::Game>;
template class client::com::VORN::FastGeneric::FastList<client::IModuel>;
