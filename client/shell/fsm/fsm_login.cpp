#include "client/shell/fsm/fsm_login.h"

#include "client/assets/asset_system.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/game.h"
#include "client/shell/net/net_manager.h"

namespace client::Vorn::Fsm {

FsmLogin::FsmLogin() : FsmState(EFsmStateType::Login) { LUA_CONSTRUCTOR(FsmLogin); }

void FsmLogin::Enter() { LUA_METHOD(Enter); }

void FsmLogin::Execute() {
  LUA_METHOD(Execute);
  if (init_ || !Res::AssetSystem::Initialized()) return;
  init_ = true;

  Ref<Game> game = Game::Instance();
  game->RegisterModuleAndRun(NetManager::Instance());
  game->RegisterModuleAndRun(LuaManager::Instance());
  game->RegisterModuleAndRun(LuaEventManager::Instance());

  LuaManager::Instance()->CallLuaFunc("Game.SetLanguageType", {});
  LuaManager::Instance()->CallLuaFunc("Game.ChangeFsmState", {1});
  GameQuality::Instance()->SwitchDefaultQuality();
  Quality::DynamicResolution::Instance()->Init();
}

void FsmLogin::Exit() {
  LUA_METHOD(Exit);
  init_ = false;
}

}  // namespace client::Vorn::Fsm
