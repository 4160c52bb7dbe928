#include "client/shell/sdk/sdk_manager.h"

#include "client/assets/asset_path_helper.h"
#include "client/core/json_helper.h"
#include "client/core/logger.h"
#include "client/core/settings.h"
#include "client/core/ufile.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/remote_debug.h"
#include "client/shell/sdk/nosdk.h"
#include "client/shell/sdk/sdk_event_listener.h"
#include "client/shell/sdk/yim_sdk_manager.h"
#include "engine/loop.h"
#include "engine/scene.h"

namespace client {
namespace {

Ref<GameConfig> ReadGameConfig() {
  Ref<GameConfig> config;
  engine::guarded("gameconfig.txt", [&] {
    std::string file = Vorn::Res::AssetPathHelper::MakeStreamingLoadPath("gameconfig.txt");
    if (!UFile::Exist(file)) throw FileNotFound(file);
    config = Vorn::Utility::JsonHelper::ObjectFromJson<GameConfig>(UFile::ReadFileStr(file));
  });
  return config;
}

Ref<GameConfig> GlobalConfig() {
  auto config = New<GameConfig>();
  config->sdkType = static_cast<int>(ESDKType::BVSDK);
  config->AppType = "Global";
  engine::guarded("Default configuration", [&] {
    config->CDNUrl = Settings::Text("defaultCdnUrl");
    config->iOSAppID = Settings::Text("iosAppId");
  });
  return config;
}

}  // namespace

LUA_EXPOSE(GameConfig);

void SDKManager::Init() {
  LUA_METHOD(Init);
  if (!_isInited) {
    LoadGameConfig();
    LoadSDK();
    _isInited = true;

    engine::destroy(_goListener.lock());
    Ref<engine::SceneObject> listener = engine::createObject("SDKEventListener");
    listener->add<SDKEventListener>();
    _goListener = listener;

    if (UPlayerPrefs::GetInt("WebServerUrlIndex") == 0)
      UPlayerPrefs::SetInt("WebServerUrlIndex", 1);
    UPlayerPrefs::SetInt("IsExamineServer", 0);
    RemoteDebug::Instance()->StartListen();
  }
  YIMSDKManager::GetInstance()->Init();
}

void SDKManager::QuitGame() {
  LUA_METHOD(QuitGame);
  engine::Loop::quit();
}

void SDKManager::LoadGameConfig() {
  LUA_METHOD(LoadGameConfig);
  GameConfig = ReadGameConfig();
  if (GameConfig) return;
  Logger::LogError("GameConfig is null, load default global");
  GameConfig = GlobalConfig();
}

// The publisher's adapter isn't there yet: its builds, too, run without one.
void SDKManager::LoadSDK() {
  LUA_METHOD(LoadSDK);
  sdkType =
      GameConfig->sdkType == static_cast<int>(ESDKType::BVSDK) ? ESDKType::BVSDK : ESDKType::NOSDK;
  ClsSDK = New<NOSDK>();
  ClsSDK->Init();
}

}  // namespace client

template class client::Singleton<client::SDKManager>;
