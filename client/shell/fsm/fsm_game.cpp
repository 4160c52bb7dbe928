#include "client/shell/fsm/fsm_game.h"

#include "client/assets/asset_system.h"
#include "client/assets/patch/dlc_downloader_manager.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/lua_manager.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/device/game_memory.h"
#include "client/shell/game_fps.h"
#include "client/world/territory/territory_manager.h"
#include "engine/frame/time.h"

namespace client::Vorn::Fsm {

using Res::Patch::PatchManager;

FsmGame::FsmGame() : FsmState(EFsmStateType::Game) { LUA_CONSTRUCTOR(FsmGame); }

void FsmGame::Enter() {
  LUA_METHOD(Enter);
  BringRulesBack();
  Ref<PatchManager> patches = PatchManager::Instance();
  entered_ = engine::Time::unscaledNow();
  goesOn_ = false;
  if (Res::AssetSystem::LoadMode == Res::EAssetLoadMode::BundleMode) {
    // A player who was offline at the login may still want more content when the network is back.
    Res::Patch::DLCDownloaderManager::Instance()->SetCdnInfo(patches->GetApplicationURL());
  }
  RegisterModules();
  LuaManager::Instance()->CallLuaFunc("Game.ChangeFsmState", {2});
  GameMemory::Init();
  GameBattery::Instance()->Init();
}

void FsmGame::Execute() {
  LUA_METHOD(Execute);
  // So long after its start the game has loaded the world, which may crash where no menu did. The
  // time that the player is away doesn't count.
  constexpr double startSeconds = 10;
  if (!goesOn_ && engine::Time::unscaledNow() > entered_ + startSeconds) {
    goesOn_ = true;
    PatchManager::Instance()->VersionWorks();
  }
  TerritoryManager::Instance()->Update();
  GameBattery::Instance()->Tick(engine::Time::delta());
}

void FsmGame::Exit() {
  LUA_METHOD(Exit);
  if (auto patches = PatchManager::InstanceIfAlive()) patches->VersionWorks();
  if (GameFPS::Instance) GameFPS::Instance->ExistAnalysis();
  GameMemory::Fini();
  GameBattery::Instance()->Destroy();
}

void FsmGame::RegisterModules() { LUA_METHOD(RegisterModules); }

}  // namespace client::Vorn::Fsm
