/*
 * Gives the states their type and empty defaults for Execute, ReceiveMsg and DebugGUI, so that a
 * state overrides just what it needs, and offers them a way to restart the rules.
 */
#include "client/shell/fsm/fsm_state.h"

#include "client/core/lua_manager.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/game.h"

namespace client::Vorn::Fsm {

FsmState::FsmState(EFsmStateType type) : Type(static_cast<int>(type)) {
  LUA_CONSTRUCTOR(FsmState, type);
}

void FsmState::Execute() { LUA_METHOD(Execute); }

void FsmState::ReceiveMsg(const std::string& msg) { LUA_METHOD(ReceiveMsg, msg); }

void FsmState::DebugGUI() { LUA_METHOD(DebugGUI); }

void FsmState::BringRulesBack() {
  LUA_METHOD(BringRulesBack);
  Ref<LuaManager> rules = LuaManager::Instance();
  bool wanted = Game::Instance()->IsRegisterModule(ClassRef::Of<LuaManager>());
  // Leaves everything alone when LuaManager isn't a registered module or its environment still
  // exists.
  if (!wanted || rules->LuaEnvExist()) return;
  rules->Start();
  rules->CallLuaFunc("Game.SetLanguageType");
  GameQuality::Instance()->SwitchDefaultQuality();
  Quality::DynamicResolution::Instance()->Init();
}

}  // namespace client::Vorn::Fsm
