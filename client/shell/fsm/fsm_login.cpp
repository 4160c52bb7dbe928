#include "client/shell/fsm/fsm_login.h"

#include "client/assets/asset_system.h"
#include "client/assets/game_scene_manager.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/player_leaves.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/render/quality/game_quality.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game.h"
#include "client/shell/net/net_manager.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client::Vorn::Fsm {
namespace {

bool IsPlainHttpFromElsewhere(const std::string& address) {
  constexpr std::string_view scheme = "http://";
  if (!address.starts_with(scheme)) return false;
  const std::string host = address.substr(scheme.size());
  return std::ranges::none_of(std::initializer_list<const char*>{"localhost", "127.", "[::1]"},
                              [&](const char* here) { return host.starts_with(here); });
}

// Unloads the scenes that the last rules kept for the next visit, since new rules
// couldn't take away what the last ones have placed there.
void CloseScenes() {
  bool isSeen = CameraManager::Instance()->GetCurCameraEnum() != CamEnum::NONE;
  if (isSeen || LuaManager::Instance()->LuaEnvExist()) return;
  GameSceneManager::Instance()->UnLoadAllAdditionScenes();
}

}  // namespace

FsmLogin::FsmLogin() : FsmState(EFsmStateType::Login) { LUA_CONSTRUCTOR(FsmLogin); }

void FsmLogin::Enter() {
  LUA_METHOD(Enter);
  engine::Time::setScale(1);  // a menu that pauses the game may have led here
  PlayerLeaves::Tell();
}

void FsmLogin::Execute() {
  LUA_METHOD(Execute);
  if (!Res::AssetSystem::Initialized()) return;
  if (std::exchange(init_, true)) {
    Ref<Res::Patch::PatchManager> patches = Res::Patch::PatchManager::Instance();
    if (LuaManager::Instance()->RulesStarted() || patches->UsesPackage()) return;
    patches->LeaveOutVersion();
    return GameUtility::BackGameToLogin();
  }
  CheckLine();
  CloseScenes();

  Ref<Game> game = Game::Instance();
  game->RegisterModuleAndRun(NetManager::Instance());
  game->RegisterModuleAndRun(LuaManager::Instance());
  game->RegisterModuleAndRun(LuaEventManager::Instance());

  LuaManager::Instance()->CallLuaFunc("Game.SetLanguageType", {});
  LuaManager::Instance()->CallLuaFunc("Game.ChangeFsmState", {1});
  GameQuality::Instance()->SwitchDefaultQuality();
  Quality::DynamicResolution::Instance()->Init();
}

// Warns once when released content comes over an open line.
void FsmLogin::CheckLine() {
  LUA_METHOD(CheckLine);
  Ref<GameConfig> config = SDKManager::Instance()->GameConfig;
  bool isReleased = Res::AssetSystem::LoadMode == Res::EAssetLoadMode::BundleMode;
  if (std::exchange(isLineChecked_, true) || !isReleased || !config) return;
  if (!IsPlainHttpFromElsewhere(config->CDNUrl)) return;
  engine::Log::error("The rules come over plain http from " + config->CDNUrl +
                     ", so whoever sits on the line can put others in their place: use https");
}

void FsmLogin::Exit() {
  LUA_METHOD(Exit);
  init_ = false;
}

}  // namespace client::Vorn::Fsm
