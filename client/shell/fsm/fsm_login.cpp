#include "client/shell/fsm/fsm_login.h"

#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/render/quality/game_quality.h"
#include "client/scene/uinput.h"
#include "client/shell/game.h"
#include "client/shell/net/net_manager.h"
#include "client/shell/sdk/sdk_manager.h"
#include "client/shell/sdk/yim_sdk_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/environment/weather_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/scene/big_world_scene_manager.h"
#include "client/world/territory/territory_manager.h"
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

}  // namespace

FsmLogin::FsmLogin() : FsmState(EFsmStateType::Login) { LUA_CONSTRUCTOR(FsmLogin); }

// What the rules have chosen, locked or forbidden while the last player was there goes with him.
void FsmLogin::Enter() {
  LUA_METHOD(Enter);
  engine::Time::setScale(1);  // a menu that pauses the game may have led here
  engine::guarded("bans of fingers", [] { UInput::Instance()->LiftBans(); });
  engine::guarded("locks of quality", [] { GameQuality::Instance()->CancelLocks(); });
  // Else the next player would speak under his name.
  engine::guarded("chat", [] { YIMSDKManager::GetInstance()->LoginOut(); });
  engine::guarded("tutorial", [] {  // the next world asks the next player's rules how far he is
    if (Ref<GuideManager> guide = GuideManager::InstanceIfAlive()) guide->Dispose();
  });
  engine::guarded("weather", [] {
    Ref<WeatherManager> weather = WeatherManager::InstanceIfAlive();
    if (!weather) return;
    weather->Stop();
    weather->Dispose();
  });
  engine::guarded("time of day", [] {
    Ref<EnviromentTimeManager> day = EnviromentTimeManager::InstanceIfAlive();
    if (!day) return;
    day->Resume();
    bool chosen = day->GetCurTime() != static_cast<int>(TimeEnum::None);
    if (chosen) day->Reset(static_cast<int>(TimeEnum::DayTime));
  });
  BigWorldSceneManager::ForgetUnseen();
  engine::guarded("fog", [] {
    if (Ref<BigworldFogManager> fog = BigworldFogManager::InstanceIfAlive()) fog->Stop();
  });
  engine::guarded("territories", [] {
    Ref<TerritoryManager> land = TerritoryManager::Instance();
    land->ClearData();
    land->OnGameUnload();
    land->AreaValidType = TerritoryManager::EAreaValidType::InUnion;
  });
}

void FsmLogin::Execute() {
  LUA_METHOD(Execute);
  if (init_ || !Res::AssetSystem::Initialized()) return;
  init_ = true;
  Res::Patch::PatchManager::Instance()->RulesBegin();
  CheckLine();

  Ref<Game> game = Game::Instance();
  game->RegisterModuleAndRun(NetManager::Instance());
  game->RegisterModuleAndRun(LuaManager::Instance());
  game->RegisterModuleAndRun(LuaEventManager::Instance());

  LuaManager::Instance()->CallLuaFunc("Game.SetLanguageType", {});
  LuaManager::Instance()->CallLuaFunc("Game.ChangeFsmState", {1});
  GameQuality::Instance()->SwitchDefaultQuality();
  Quality::DynamicResolution::Instance()->Init();
}

// Once: content that was released comes from there.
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
